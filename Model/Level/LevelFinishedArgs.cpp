#include "Model/Level/LevelFinishedArgs.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Settings/GeneralSettings.h"

#include <algorithm>

int LevelFinishedArgs::RewardMultiplier() const { return std::max(1, BonusRewardsModel::Instance().GetRewardMultiplier()); }

// Returns the points that a level brings in most events: more for harder levels, and none for a lost level. The player can win a bonus that
// multiplies them for some time.
int LevelFinishedArgs::GetBasePointsForAnything() const {
    auto& settings = GeneralSettings::Instance();
    if (!Won)
        return 0;

    switch (LevelConfig->LevelJourneySettings.UserDifficulty) {
    case LevelDifficulty::Bonus: return 0;
    case LevelDifficulty::Hard: return RewardMultiplier() * settings.hardLevelMultiplier;
    case LevelDifficulty::ExtraHard: return RewardMultiplier() * settings.extraHardLevelMultiplier;
    default: return RewardMultiplier();  // 1 without a bonus
    }
}

bool LevelFinishedArgs::IsBonusLevel() const { return LevelConfig->LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus; }

// Returns the points that a won level brings in the Solitaire Cup. If `isLevelWin` is true, difficult levels bring more.
int LevelFinishedArgs::GetTrophyPoints(bool isLevelWin) const {
    if (IsBonusLevel())
        return 0;
    return isLevelWin ? GetBasePointsForAnything() : RewardMultiplier();
}

int LevelFinishedArgs::GetGloves() const { return LevelConfig->LevelLiveEvents.CanEarnGloves ? GetBasePointsForAnything() : 0; }
int LevelFinishedArgs::GetHappyMealPoints() const {
    return LevelConfig->LevelLiveEvents.CanEarnRainbowJars ? GetBasePointsForAnything() : 0;
}
int LevelFinishedArgs::GetSuperCopterPoints() const {
    return Won && !IsBonusLevel() && !LevelConfig->LevelLiveEvents.EnabledSuperCopter ? 1 : 0;
}
