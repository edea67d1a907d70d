#include "Model/User/UserIdManager.h"

#include "Model/Login/LoginInfoCache.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <algorithm>
#include <stdexcept>

bool UserIdManager::HasUserId() { return UserId() != 0; }
bool UserIdManager::HasIdOfThisServer() { return Preferences::HasKey(Key); }

// Returns the id that is stored on this device. If that is missing or damaged, returns the id of the cached login, or 0 for a new player.
int64_t UserIdManager::UserId() {
    int64_t userId = 0;
    bool isRead = Guard("the player's id", [&] {
        userId = Preferences::GetInt(Key);
        // GetInt stops at the first character that isn't a digit. In a damaged text, the digits before may be another player's id.
        bool isDamaged = Preferences::GetString(Key) != Compose(userId);
        if (isDamaged)
            userId = 0;
    });
    if (userId > 0)
        return userId;

    if (auto cache = LoginInfoCache::GetCachedLoginInfo())
        return std::max<int64_t>(0, cache->loginResponse.user.id);
    if (!isRead)
        throw std::runtime_error("the player's id can't be read");
    return 0;
}

// Writes the id to the disk before anything uses it. A device that forgot it would register as another player.
void UserIdManager::SetUserId(int64_t userId) {
    bool isStored = Preferences::GetString(Key) == Compose(userId);
    if (isStored)
        return;

    Preferences::SetInt(Key, userId);
    Preferences::Flush();
}
