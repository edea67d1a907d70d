#include "View/Level/Mechanics/Airplane/RunwayCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Airplane/RunwayCardEffect.h"
#include "View/Level/Mechanics/Airplane/AirplaneCardEffectView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

COMPONENT(RunwaySignalLightRenderer, Component, lightImage, imgSignal)
COMPONENT(RunwayCardEffectView, BaseCardEffectView, cardPreview, lightsHolder, planeHolder, runway, lightRenderer, exitPoints, entryPoints,
          secondEntryPoints)

// ---- Light

void RunwaySignalLightRenderer::SetLight(AirplaneColor color) {
    Color = color;
    lightImage->SetSprite(AirplaneCardEffectView::NameOfPicture("runway_light", color));
}

void RunwaySignalLightRenderer::SetSignaling(bool isSignaling) {
    Tween::KillAll(*imgSignal);
    imgSignal->SetAlpha(0);
    if (isSignaling)
        TweenExtensions::DOSafeFade(imgSignal, 1, 0.6f).Loop(-1, LoopKind::Yoyo);
}

// ---- Runway

Ref<RunwayCardEffectView> RunwayCardEffectView::Find(const ::CardViewRenderer& card) {
    return dynamic_cast<RunwayCardEffectView*>(card.GetEffectView(CardEffectType::Runway).Find());
}

void RunwayCardEffectView::OnAttached() {
    constexpr float BetweenLights = 60;
    for (auto color : static_cast<RunwayCardEffect&>(*CardEffect).Colors()) {
        auto light = SceneObject::FromTemplate(lightRenderer, lightsHolder)->Get<RunwaySignalLightRenderer>();
        light->Object().SetLocalPosition({BetweenLights * static_cast<float>(_lights.size()), 0});
        light->SetLight(color);
        _lights.push_back(light);
    }
    CardViewRenderer->SetCardBack("plane_card_bg");
    if (auto airplane = CardViewRenderer->GetEffectView(CardEffectType::Airplane))
        Park(static_cast<AirplaneCardEffectView&>(*airplane));
}

void RunwayCardEffectView::Park(AirplaneCardEffectView& airplane) {
    airplane.Object().SetParent(planeHolder);
    airplane.Object().SetLocalPosition({});
    airplane.Object().SetLocalRotation({});
    airplane.Object().SetLocalScale(1);
}

void RunwayCardEffectView::UpdateView() {
    auto& effect = static_cast<RunwayCardEffect&>(*CardEffect);
    for (auto& light : _lights)
        light->Object().SetActive(effect.IsWaitingFor(light->Color));
    cardPreview->SetActive(effect.MyCard->InTable() && !effect.IsDeactivated);
    bool isShown = effect.IsActive() && !effect.IsDeactivated && effect.HasTargetAirplanes();
    auto before = std::exchange(_isShown, isShown);
    if (before == isShown)
        return;
    Tween::KillAll(*runway);
    if (before)
        TweenExtensions::DoGroupFade(runway, isShown, 0.3f);
    else
        runway->alpha = isShown;
}

void RunwayCardEffectView::SetSignaling(bool isSignaling) {
    for (auto& light : _lights)
        light->SetSignaling(isSignaling);
}

// ---- Paths

std::vector<Vector3> RunwayCardEffectView::Points(const std::vector<Vector2>& points, bool withRunway) const {
    std::vector<Vector3> world;
    for (auto point : points)
        world.push_back(Object().ToWorld(point));
    if (withRunway)
        world.push_back(planeHolder->Position());
    return world;
}

static float AngleBetween(Vector3 a, Vector3 b) {
    float lengths = std::hypot(a.x, a.y) * std::hypot(b.x, b.y);
    return lengths > 0 ? std::acos(std::clamp((a.x * b.x + a.y * b.y) / lengths, -1.0f, 1.0f)) : 0;
}

// Returns the path of a plane from this runway to the target. Planes land from the left, so a plane from the other side flies a turn first.
std::vector<Vector3> RunwayCardEffectView::PathTo(const RunwayCardEffectView& target) const {
    constexpr float NearEnough = 150;
    auto path = Points(exitPoints, false);
    auto straight = target.Landing();
    auto exit = path.front(), far = straight[0], near = straight[1];
    bool comesFromBehind = AngleBetween(exit - near, near - far) > AngleBetween(exit - far, far - near);
    if (!comesFromBehind)
        straight = target.Points(target.secondEntryPoints, true);
    else if ((exit - far).Length() < NearEnough)
        straight.erase(straight.begin());
    path.insert(path.end(), straight.begin(), straight.end());
    return path;
}
