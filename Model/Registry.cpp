#include "Model/Registry.h"

#include "Model/Login/DynamicSettingsModel.h"
#include "Model/Notifications/RemoteNotificationModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/User/UserModel.h"

std::vector<Model*> ListAllModels() {
    return {
        &UserModel::Instance(),
        &DynamicSettingsModel::Instance(),
        &TutorialModel::Instance(),
        &RemoteNotificationModel::Instance(),
    };
}
