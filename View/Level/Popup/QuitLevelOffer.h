#pragma once

#include "Engine/Scene/Component.h"

class LevelViewController;

// Base class for an offer that helps a player without cards. In QuitLevelPopup it is a page among the offers, or a button of its own. The
// feature that sells it derives its own class, and the template of the popup lists the object.
class QuitLevelOffer : public Component {
public:
    // Returns false if there is nothing to offer now. The popup then destroys this object.
    virtual bool Show(LevelViewController& level) = 0;
};
