#include "View/Level/Mechanics/PowerUps/PowerUpInfoController.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "Utility/Words.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Streak/StreakViewController.h"

COMPONENT(PowerUpInfoController, TableInfoController, streakStartPos, streakEndPos, streakTemplate)

void PowerUpInfoController::UpdateView() {
    auto& level = *_levelViewController;
    auto* powerUp = dynamic_cast<PowerUpDeckCard*>(level.SolitaireEngine().WastePileController.GetTopItem());
    if (!powerUp || level.IsSettled() || !powerUp->IsPlayable()) {
        Hide();
        return;
    }
    if (_isDismissed || FindOther())
        return;

    if (!Shown())
        _shownSince = Time::Now();
    auto term = Compose("PowerUp/power_up_", static_cast<int>(powerUp->GetMyMappingBaseRewardType()));
    Show(Words::Translate(term + "_name"), Words::Translate(term + "_description"));
    if (powerUp->IsImpactingStreakOnPlay())
        ShowStreak();
}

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

void PowerUpInfoController::OnBackgroundClicked() {
    bool isHasty = Time::Now() - _shownSince < SecondsIgnoringTaps;
    if (isHasty)
        return;
    _isDismissed = true;
    Hide();
}

void PowerUpInfoController::OnBeforeStartViewAction(BaseUserAction& action) {
    if (!action.IsChildAction())
        _isDismissed = false;
}
