#include "Model/User/UserIdManager.h"

#include "Utility/Files/Preferences.h"

bool UserIdManager::HasUserId() { return UserId() != 0; }
int64_t UserIdManager::UserId() { return Preferences::GetInt(KServerUserIdKey); }
void UserIdManager::SetUserId(int64_t userId) { Preferences::SetInt(KServerUserIdKey, userId); }
