#pragma once

#include "View/Popup/Popup.h"

class LevelViewController;

// The popup that opens together with the pause menu of a level. The level isn't paused: running animations go on.
class PauseLevelPopup : public Popup {
public:
    static Ref<PauseLevelPopup> Show(LevelViewController& levelViewController, Callback<> onClose);

private:
    void OnQuitLevelClicked();
    void OnClose() override;

    Callback<> _closeCallback;
    Ref<LevelViewController> _levelViewController;
};
