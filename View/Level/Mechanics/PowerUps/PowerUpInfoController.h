#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/TableInfoController.h"

class StreakViewController;

// Explains the power-up on top of the waste, which waits for the player to choose a card. If that card will also fill a slot of the streak
// bar, shows a copy of the bar.
class PowerUpInfoController : public TableInfoController {
public:
    Ref<SceneObject> streakStartPos, streakEndPos;
    TemplateRef streakTemplate;

    void UpdateView() override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnBackgroundClicked() override;

private:
    void OnHidden() override;
    void ShowStreak();

    Ref<StreakViewController> _streakClone;
    double _shownSince = 0;
    bool _isDismissed = false;  // the player has closed the explanation; it stays closed until the next move
};
