#pragma once

#include "Engine/Scene/Component.h"

class LevelViewController;

// What still helps somebody without cards: a page of the popup's offers, or a button beside its own. The template lists them,
// and whoever sells one has the component.
class QuitLevelOffer : public Component {
public:
    // False when there is nothing to offer now; then its object goes.
    virtual bool Show(LevelViewController& level) = 0;
};
