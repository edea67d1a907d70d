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
    lightImage->SetSprite(AirplaneCardEffectView::SpriteName("runway_light", color));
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
    constexpr float DistanceBetweenLights = 60;
    for (auto color : static_cast<RunwayCardEffect&>(*CardEffect).Colors()) {
        auto light = SceneObject::FromTemplate(lightRenderer, lightsHolder)->Get<RunwaySignalLightRenderer>();
        light->Object().SetLocalPosition({DistanceBetweenLights * static_cast<float>(_lights.size()), 0});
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
    if (isShown == _isShown)
        return;
    bool isFirstCall = !_isShown;
    _isShown = isShown;

    Tween::KillAll(*runway);
    float alpha = isShown ? 1 : 0;
    if (isFirstCall)
        runway->alpha = alpha;
    else
        TweenExtensions::DoGroupFade(runway, alpha, 0.3f);
}

void RunwayCardEffectView::SetSignaling(bool isSignaling) {
    for (auto& light : _lights)
        light->SetSignaling(isSignaling);
}

// ---- Paths

std::vector<Vector3> RunwayCardEffectView::Points(const std::vector<Vector2>& points, bool withRunway) const {
    std::vector<Vector3> worldPoints;
    for (auto point : points)
        worldPoints.push_back(Object().ToWorld(point));
    if (withRunway)
        worldPoints.push_back(planeHolder->Position());
    return worldPoints;
}

static float AngleBetween(Vector3 a, Vector3 b) {
    float lengths = std::hypot(a.x, a.y) * std::hypot(b.x, b.y);
    return lengths > 0 ? std::acos(std::clamp((a.x * b.x + a.y * b.y) / lengths, -1.0f, 1.0f)) : 0;
}

// Returns the path of a plane from this runway to the target. Planes land from the left, so a plane from the other side flies a turn first.
std::vector<Vector3> RunwayCardEffectView::PathTo(const RunwayCardEffectView& target) const {
    auto path = Points(exitPoints, /*withRunway=*/false);
    auto exit = path.front();
    auto landing = target.Landing();
    auto farPoint = landing[0];
    auto nearPoint = landing[1];
    bool comesFromBehind = AngleBetween(exit - nearPoint, nearPoint - farPoint) > AngleBetween(exit - farPoint, farPoint - nearPoint);

    constexpr float ShortDistance = 150;
    if (!comesFromBehind)
        landing = target.Points(target.secondEntryPoints, /*withRunway=*/true);
    else if ((exit - farPoint).Length() < ShortDistance)
        landing.erase(landing.begin());
    path.insert(path.end(), landing.begin(), landing.end());
    return path;
}
