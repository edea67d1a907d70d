#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/TableInfoController.h"

class StreakViewController;

// Explains the power-up that lies on the waste and waits for a card. Where such a card counts for the streak, its bar shows
// itself, too.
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
    bool _isPutAway = false;  // by the player, until the next move
};
