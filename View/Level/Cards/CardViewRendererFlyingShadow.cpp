#include "View/Level/Cards/CardViewRendererFlyingShadow.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Cards/CardViewRenderer.h"

#include <cmath>
#include <numbers>

COMPONENT(CardViewRendererFlyingShadow, Component, shadowImage)

void CardViewRendererFlyingShadow::Initialize(CardViewRenderer& owner) {
    _owner = owner;
    constexpr float TableFoot = 665;  // light comes from above the middle of the table
    auto place = owner.Data ? owner.Data->GetSettings().position : Vector3();
    _startAngle = std::atan2(place.y + TableFoot, place.x) * 180 / std::numbers::pi_v<float>;
}

void CardViewRendererFlyingShadow::OnLateUpdate() {
    if (!_owner)
        return;
    shadowImage->SetAlpha(0.33f);
    float angle = _startAngle * std::numbers::pi_v<float> / 180;
    auto owner = _owner->Object().Position();
    shadowImage->Object().SetLocalScale({_owner->SeenWidth(), 1, 1});
    shadowImage->Object().SetPosition(
        {owner.x + std::cos(angle) * MaxShadowDistance * _offset, owner.y - std::sin(angle) * MaxShadowDistance * _offset, 0});
}
