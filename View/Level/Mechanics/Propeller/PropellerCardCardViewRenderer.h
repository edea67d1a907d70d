#pragma once

#include "Engine/Images/AtlasImage.h"
#include "View/Level/Cards/CardViewRenderer.h"

// A card from which a copter takes off. It has no back.
class PropellerCardCardViewRenderer : public CardViewRenderer {
public:
    Ref<AtlasImage> chopperImage;

    void Initialize() override { PopulateEffects(); }
};
