#include "Model/User/UserIdManager.h"

#include "Model/Login/LoginInfoCache.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <algorithm>
#include <stdexcept>

bool UserIdManager::HasUserId() { return UserId() != 0; }
bool UserIdManager::HasIdOfThisServer() { return Preferences::HasKey(Key); }

int64_t UserIdManager::UserId() {
    int64_t userId = 0;
    bool isRead = Guard("the player's id", [&] {
        userId = Preferences::GetInt(Key);
        // If only some digits of the number were written, it would be another player's id.
        if (Preferences::GetString(Key) != Compose(userId))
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
