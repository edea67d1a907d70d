#include "Model/Login/DynamicSettingsModel.h"

#include "Model/ModelOrder.h"
#include "Records/Login/LoginMessages.h"

void DynamicSettingsModel::Initialize(const LoginResponse& loginResponse, UserData&) { DynamicSettings = loginResponse.dynSett; }

MODEL(DynamicSettingsModel)
