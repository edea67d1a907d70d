#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/TableInfoController.h"

class StreakViewController;

// Explains the power-up on top of the waste, which waits for the player to choose a card. If that card counts for the streak, also shows a
// copy of the streak's bar.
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
    bool _isPutAway = false;  // the player has closed it, until the next move
};
