#pragma once

#include "View/Popup/Popup.h"

class LevelViewController;

// Lies over a level while its pause menu is open. The level goes on below it.
class PauseLevelPopup : public Popup {
public:
    static Ref<PauseLevelPopup> Show(LevelViewController& levelViewController, Callback<> onClose);

private:
    void OnQuitLevelClicked();
    void OnClose() override;

    Callback<> _closeCallback;
    Ref<LevelViewController> _levelViewController;
};
