#pragma once

#include "Engine/Scene/Component.h"

class LevelViewController;

// Base class for an offer in QuitLevelPopup, which helps a player who is out of cards. It is a page among the offers, or a button of its
// own. The feature that sells the offer derives a class from this one. The template of the popup contains the object, and lists it under
// "offers".
class QuitLevelOffer : public Component {
public:
    // Returns false if there is nothing to offer now. The popup then destroys this object.
    virtual bool Show(LevelViewController& level) = 0;
};
