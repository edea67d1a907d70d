#pragma once

#include "Engine/Scene/CanvasGroup.h"

// Base of every page of the main screen.
class NavigationScreenView : public Component {
public:
    virtual void Selected();
    // Hides the page below a popup that covers the whole screen. Its routines go on.
    virtual void BlockInput() { SetVisible(false); }
    virtual void UnblockInput() { SetVisible(true); }

private:
    void SetVisible(bool isShown);
};
