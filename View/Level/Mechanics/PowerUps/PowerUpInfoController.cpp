#include "View/Level/Mechanics/PowerUps/PowerUpInfoController.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "Utility/Words.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Streak/StreakViewController.h"

COMPONENT(PowerUpInfoController, TableInfoController, streakStartPos, streakEndPos, streakTemplate)

// A power-up on the waste pile waits until the player has chosen a card for it. Explains it meanwhile, unless the player has closed the
// explanation since the last move, or the level explains something else now.
void PowerUpInfoController::UpdateView() {
    auto& level = *_levelViewController;
    auto* powerUp = dynamic_cast<PowerUpDeckCard*>(level.SolitaireEngine().WastePileController.GetTopItem());
    bool isLevelOver = level.IsSettled();
    bool isWaitingForCard = powerUp && !isLevelOver && powerUp->IsPlayable();
    if (!isWaitingForCard) {
        Hide();
        return;
    }
    if (_isDismissed)
        return;
    auto otherExplanation = FindOther();  // has hidden this one when it appeared
    if (otherExplanation)
        return;

    if (!Shown())
        _shownSince = Time::Now();
    auto kindOfPowerUp = powerUp->GetMyMappingBaseRewardType();
    auto term = Compose("PowerUp/power_up_", static_cast<int>(kindOfPowerUp));
    Show(Words::Translate(term + "_name"), Words::Translate(term + "_description"));
    if (powerUp->IsImpactingStreakOnPlay())
        ShowStreak();
}

// Playing the chosen card will also fill a slot of the streak bar. Shows a copy of the bar, which slides in from the place of the real one.
void PowerUpInfoController::ShowStreak() {
    if (!_streakClone) {
        _streakClone = SceneObject::FromTemplate(streakTemplate, streakEndPos)->Get<StreakViewController>();
        _streakClone->Initialize(*_levelViewController);
        _streakClone->Object().SetLocalPosition(streakStartPos->LocalPosition() - streakEndPos->LocalPosition());
        Tween::LocalMove(_streakClone->Object(), {}, 0.6f);
    }
    _streakClone->UpdateView();
}

void PowerUpInfoController::OnHidden() {
    if (_streakClone)
        _streakClone->Object().Destroy();
}

// Closes the explanation, unless it has just appeared: then the player wanted to tap something else.
void PowerUpInfoController::OnBackgroundClicked() {
    bool hasJustAppeared = Time::Now() - _shownSince < SecondsIgnoringTaps;
    if (hasJustAppeared)
        return;
    _isDismissed = true;
    Hide();
}

void PowerUpInfoController::OnBeforeStartViewAction(BaseUserAction& action) {
    if (!action.IsChildAction())
        _isDismissed = false;
}
