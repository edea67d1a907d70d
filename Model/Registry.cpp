#include "Model/Registry.h"

#include "Model/Bonus/BonusModels.h"
#include "Model/Level/LevelModel.h"
#include "Model/Login/DynamicSettingsModel.h"
#include "Model/Notifications/RemoteNotificationModel.h"
#include "Model/Progression/DynamicDifficultyModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/User/UserModel.h"
#include "Model/Wallet/WalletModel.h"

std::vector<Model*> ListAllModels() {
    return {
        &UserModel::Instance(),
        &DynamicSettingsModel::Instance(),
        &LevelModel::Instance(),
        &WalletModel::Instance(),
        &ProgressionModel::Instance(),
        &BonusRewardsModel::Instance(),
        &MomsGiftModel::Instance(),
        &TutorialModel::Instance(),
        &RemoteNotificationModel::Instance(),
        &RateMyAppModel::Instance(),
        &DailyBonusModel::Instance(),
        &FeedbackModel::Instance(),
        &DynamicDifficultyModel::Instance(),
        &SuperCopterModel::Instance(),
        &DailyCoinsModel::Instance(),
    };
}
