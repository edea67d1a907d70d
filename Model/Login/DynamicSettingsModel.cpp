#include "Model/Login/DynamicSettingsModel.h"

#include "Model/Login/LoginMessages.h"

void DynamicSettingsModel::Initialize(const LoginResponse& loginResponse, UserData&) { DynamicSettings = loginResponse.dynSett; }
