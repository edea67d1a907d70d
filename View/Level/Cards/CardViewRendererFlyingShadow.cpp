#include "View/Level/Cards/CardViewRendererFlyingShadow.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Cards/CardViewRenderer.h"

#include <cmath>
#include <numbers>

COMPONENT(CardViewRendererFlyingShadow, Component, shadowImage)

void CardViewRendererFlyingShadow::Initialize(CardViewRenderer& owner) {
    _owner = owner;
    constexpr float TableFoot = 665;  // light comes from above the middle of the table
    auto cardPosition = owner.Data ? owner.Data->GetSettings().position : Vector3();
    _startAngle = std::atan2(cardPosition.y + TableFoot, cardPosition.x) * 180 / std::numbers::pi_v<float>;
}

// Moves the shadow away from the light. The higher the card flies, the further away is its shadow.
void CardViewRendererFlyingShadow::OnLateUpdate() {
    if (!_owner)
        return;

    float height = _offset;  // from 0 on the table to 1
    float angle = _startAngle * std::numbers::pi_v<float> / 180;
    auto cardPosition = _owner->Object().Position();
    float x = cardPosition.x + std::cos(angle) * MaxShadowDistance * height;
    float y = cardPosition.y - std::sin(angle) * MaxShadowDistance * height;
    shadowImage->SetAlpha(0.33f);
    shadowImage->Object().SetLocalScale({_owner->VisibleWidth(), 1, 1});  // narrower while the card turns over
    shadowImage->Object().SetPosition({x, y, 0});
}
