#include "View/Popup/StartLevelPopup/RewardBonusStartLevelController.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Settings/Economy/EconomySettings.h"
#include "Utility/Log.h"
#include "Utility/Time/TimeUtil.h"
#include "View/Level/LevelRounds.h"
#include "View/Tooltips/BonusRewardTooltip.h"

COMPONENT(RewardBonusStartLevelController, Component, coinHolder, timerHolder, infoButton, rewardsHolder, lblCoin, lblMultiplier, timeLabel,
          imgBanner, OnInfoButtonClicked)

void RewardBonusStartLevelController::OnStarted() {
    auto banner = ProgressionModel::Instance().GetNextLevelBannerData();
    if (banner.Multiplier == 1)
        return Object().SetActive(false);
    bool isHard = banner.LevelDifficulty == LevelDifficulty::Hard, isExtraHard = banner.LevelDifficulty == LevelDifficulty::ExtraHard;
    lblMultiplier->SetText(Compose("x", banner.Multiplier));
    timerHolder->SetActive(false);
    if (banner.IsRewardBonus) {
        imgBanner->SetSprite("level_banner_bonus");
        UpdateTimer();
        KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &RewardBonusStartLevelController::UpdateTimer);
    } else {
        imgBanner->SetSprite(isExtraHard ? "level_banner_extra_hard" : "level_banner_hard");
    }
    auto& economy = EconomySettings::Instance();
    if (!LevelRound::Next())  // rounds all pay the same
        _coins = isHard ? economy.HardLevelBonusCoins : isExtraHard ? economy.ExtraHardLevelBonusCoins : 0;
    lblCoin->SetText(Compose("+", _coins));
    coinHolder->SetActive(_coins > 0);
}

void RewardBonusStartLevelController::UpdateTimer() {
    bool isRunning = BonusRewardsModel::Instance().IsActive(RewardType::RewardsMultiplier);
    timerHolder->SetActive(isRunning);
    if (isRunning)
        timeLabel->SetText(TimeUtil::GetRemainingTimeFormattedString(
            BonusRewardsModel::Instance().GetActiveBonus(RewardType::RewardsMultiplier)->EndTimestamp));
}

void RewardBonusStartLevelController::OnInfoButtonClicked() { BonusRewardTooltip::Show(*rewardsHolder, TooltipPosition::Bottom, _coins); }
