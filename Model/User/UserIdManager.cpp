#include "Model/User/UserIdManager.h"

#include "Utility/Files/Preferences.h"

bool UserIdManager::HasUserId() { return UserId() != 0; }
int64_t UserIdManager::UserId() { return Preferences::GetInt(KServerUserIdKey); }

// On the disk before anything is done in its name: a device that forgot it would become another player.
void UserIdManager::SetUserId(int64_t userId) {
    if (userId == UserId())
        return;
    Preferences::SetInt(KServerUserIdKey, userId);
    Preferences::Flush();
}
