#pragma once

#include "Engine/Scene/CanvasGroup.h"

// Base of every page of the main screen.
class NavigationScreenView : public Component {
public:
    virtual void Selected();
    // Hides it below a popup that covers everything. Its routines go on.
    virtual void BlockInput() { SetShown(false); }
    virtual void UnblockInput() { SetShown(true); }

private:
    void SetShown(bool isShown);
};
