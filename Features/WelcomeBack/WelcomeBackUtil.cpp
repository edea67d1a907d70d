#include "Features/WelcomeBack/WelcomeBackUtil.h"

#include "Model/Login/DynamicSettingsModel.h"
#include "Model/Progression/DynamicDifficultyModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/User/UserInfo.h"
#include "Model/User/UserModel.h"
#include "Model/UserData.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Settings/Economy/EconomySettings.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

int WelcomeBackUtil::GetDaysPassed() {
    return static_cast<int>((GameTime::UtcNowTimestamp() - UserModel::Instance().LastLoginTimestamp) / Millis::Day);
}

// Returns whether the player gets gifts for coming back after a day or more.
bool WelcomeBackUtil::HasWelcomeBackReward() {
    bool isAbsenceKnown = GameTime::IsServerTimeInitialized() && UserModel::Instance().LastLoginTimestamp != 0;
    if (!isAbsenceKnown || !DynamicSettingsModel::Instance().DynamicSettings.enabledWelcomeBack)
        return false;

    bool isUnlocked = ProgressionModel::Instance().WonLevels() >= EconomySettings::Instance().WelcomeBackUnlockLevel;
    return isUnlocked && GetDaysPassed() > 0 && !GetWelcomeBackGifts().empty();
}

std::vector<Reward> WelcomeBackUtil::GetWelcomeBackGifts() {
    auto* gifts =
        EconomySettings::Instance().GetWelcomeBackRewards(GetDaysPassed(), WalletModel::Instance().GetCurrentInventoryInDollars());
    return gifts ? *gifts : std::vector<Reward>();
}

// Gives gifts to a player who comes back after some days. LastLoginTimestamp is the time of the visit before this one. LastVisit is saved,
// and the next start of the game reads LastLoginTimestamp from it.
std::vector<Reward> WelcomeBackUtil::ClaimGifts() {
    if (!GameTime::IsServerTimeInitialized())
        return {};  // the length of the absence isn't known

    auto gifts = HasWelcomeBackReward() ? GetWelcomeBackGifts() : std::vector<Reward>();
    auto& user = UserModel::Instance();
    user.LastLoginTimestamp = 0;  // means unknown, so that the player gets the gifts only once
    UserData::Current->Get<UserInfo>().LastVisit = GameTime::UtcNowTimestamp();
    user.SaveState();

    if (gifts.empty())
        return {};
    for (auto& gift : gifts)
        gift.Assign(RewardSource::WelcomeBack);
    DynamicDifficultyModel::Instance().OnWelcomeBack();
    return gifts;
}
