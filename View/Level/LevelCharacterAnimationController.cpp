#include "View/Level/LevelCharacterAnimationController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "View/Areas/AreaPrepareRevealAnimation.h"
#include "View/Level/LevelViewController.h"

#include <algorithm>

COMPONENT(LevelCharacterAnimationController, LevelPart, animator, idleState, streakCoinBox, undoButton)

// A character with an undoButton stands where the undo button, the wildcard and the second streak bar appear. Hides it if this level has a
// wildcard or that bar from the start. The character's coin box is only shown if this level pays coins for cards that are played in a row.
void LevelCharacterAnimationController::Initialize(LevelViewController& level) {
    auto& config = level.LevelConfig();
    auto& settings = config.LevelStreakSettings;
    bool isSpaceNeededFromStart = config.LevelWallet.WildcardEnabled || settings.NextStreakEnabled;
    if (undoButton && isSpaceNeededFromStart) {
        Object().SetActive(false);
        return;
    }

    if (undoButton)
        StartRoutine(LeaveWhenUndoAppears());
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

// The undo button appears after the first move. The character then slides down behind the lower band, and stays away until the next level.
Routine LevelCharacterAnimationController::LeaveWhenUndoAppears() {
    co_await Until([this] { return undoButton->IsActiveSelf(); });

    auto slide = Object().Get<AreaPrepareRevealAnimation>();
    slide->HideAnimation();
    co_await Seconds(slide->animationDuration);
    Object().SetActive(false);
}
