#include "View/Level/LevelCharacterAnimationController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "View/Level/LevelViewController.h"

#include <algorithm>

COMPONENT(LevelCharacterAnimationController, LevelPart, animator, idleState, streakCoinBox, makesRoomForNextStreak)

// Hides the character in levels with a second streak bar, if it stands where that bar appears. The character's coin box is only shown if
// this level pays coins for cards that are played in a row.
void LevelCharacterAnimationController::Initialize(LevelViewController& level) {
    auto& settings = level.LevelConfig().LevelStreakSettings;
    if (makesRoomForNextStreak && settings.NextStreakEnabled) {
        Object().SetActive(false);
        return;
    }

    if (streakCoinBox) {
        bool paysCoins = settings.StreakEnabled && std::any_of(settings.Streaks.begin(), settings.Streaks.end(), [](auto& streak) {
                             return streak.Reward.RewardType == StreakRewardType::Coins;
                         });
        streakCoinBox->SetActive(paysCoins);
    }
    StartRoutine(Idle(level));
}

Routine LevelCharacterAnimationController::Idle(Ref<LevelViewController> level) {
    co_await Until([level] { return level->AnimationIntroFinished; });
    while (!level->SolitaireEngine().TableController.GetTableCards().empty()) {
        animator->Play(idleState);
        co_await Seconds(animator->Length(idleState));
    }
}
