#pragma once

#include "Engine/Images/AtlasImage.h"

class CardViewRenderer;

// The shadow of a flying card. It moves away from the card as the card rises.
class CardViewRendererFlyingShadow : public Component {
public:
    static constexpr float MaxShadowDistance = 72;

    Ref<AtlasImage> shadowImage;

    void Initialize(CardViewRenderer& owner);
    void UpdateShadowFlyingOffset(float offset) { _offset = offset; }

private:
    void OnLateUpdate() override;

    Ref<CardViewRenderer> _owner;
    float _offset = 0;
    float _startAngle = 45;
};
