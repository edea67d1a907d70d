#pragma once

#include "Engine/Scene/CanvasGroup.h"

// Base of every page of the main screen.
class NavigationScreenView : public Component {
public:
    virtual void Selected();
    // Hides the page below a popup that covers the whole screen. Its routines go on.
    virtual void BlockInput() { SetShown(false); }
    virtual void UnblockInput() { SetShown(true); }

private:
    void SetShown(bool isShown);
};
