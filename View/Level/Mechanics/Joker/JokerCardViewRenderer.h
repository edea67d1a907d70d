#pragma once

#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// A joker for a colour, or for a suit, which it shows in a jester's cap.
class JokerCardViewRenderer : public TwoSidedCardViewRenderer {
public:
    Ref<AtlasImage> colorJokerImage, suitImage, typeImage;
    Ref<SceneObject> colorJokerHolder, suitColorHolder;

    static const char* SpriteOf(const CardFilter& filter);  // the sprite of a joker for this colour or suit

    void Initialize() override;
    void TriggerDataRefresh() override;
};
