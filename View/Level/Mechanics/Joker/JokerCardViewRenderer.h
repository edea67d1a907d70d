#pragma once

#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// A jester for a colour, or a suit in a jester's cap.
class JokerCardViewRenderer : public TwoSidedCardViewRenderer {
public:
    Ref<AtlasImage> colorJokerImage, suitImage, typeImage;
    Ref<SceneObject> colorJokerHolder, suitColorHolder;

    static const char* SpriteOf(const CardFilter& filter);  // the jester of a colour, or a suit in its cap

    void Initialize() override;
    void TriggerDataRefresh() override;
};
