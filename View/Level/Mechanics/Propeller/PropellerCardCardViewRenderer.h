#pragma once

#include "Engine/Images/AtlasImage.h"
#include "View/Level/Cards/CardViewRenderer.h"

// A landing place with its copter, which takes off from there. It has no back.
class PropellerCardCardViewRenderer : public CardViewRenderer {
public:
    Ref<AtlasImage> chopperImage;

    void Initialize() override { PopulateEffects(); }
};
