#include "View/Level/Mechanics/Airplane/RunwayCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Airplane/RunwayCardEffect.h"
#include "View/Level/Mechanics/Airplane/AirplaneCardEffectView.h"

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

// Adds a light for each colour of plane that can land here, and parks the plane if there is already one on the card.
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

// Shows the runway while planes can still land on it. While other cards cover it, only a dashed line shows where it is (cardPreview).
void RunwayCardEffectView::UpdateView() {
    auto& effect = static_cast<RunwayCardEffect&>(*CardEffect);
    for (auto& light : _lights)
        light->Object().SetActive(effect.IsWaitingFor(light->Color));
    cardPreview->SetActive(effect.MyCard->InTable() && !effect.IsDeactivated);

    bool isCardOpen = effect.IsActive();  // no other card covers it
    bool isOutOfUse = effect.IsDeactivated;  // for example because the last plane has left from here
    bool isShown = isCardOpen && !isOutOfUse && effect.HasTargetAirplanes();
    if (isShown == _isShown)
        return;
    bool isFirstCall = !_isShown.has_value();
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

// Converts points of a path from the units of the card to world positions. If withRunway is true, the path ends where planes park.
std::vector<Vector3> RunwayCardEffectView::Points(const std::vector<Vector2>& points, bool withRunway) const {
    std::vector<Vector3> worldPoints;
    for (auto point : points)
        worldPoints.push_back(Object().ToWorld(point));
    if (withRunway)
        worldPoints.push_back(planeHolder->Position());
    return worldPoints;
}

// Returns the path of a plane from this runway to the target. All planes land from left to right. A plane that comes from the right first
// flies over the card and turns.
std::vector<Vector3> RunwayCardEffectView::PathTo(const RunwayCardEffectView& target) const {
    auto path = Points(exitPoints, /*withRunway=*/false);
    auto cardEdge = path.front();  // where the plane leaves the card; the second exit point is a little further away

    // The landing begins at a point to the left of the target, and leads past a second point, which is nearer to the target.
    auto landing = target.Landing();
    float distanceToFirst = (cardEdge - landing[0]).Length();
    float distanceToSecond = (cardEdge - landing[1]).Length();
    bool comesFromLeft = distanceToFirst < distanceToSecond;

    constexpr float ShortDistance = 150;
    if (!comesFromLeft)
        landing = target.Points(target.secondEntryPoints, /*withRunway=*/true);
    else if (distanceToFirst < ShortDistance)
        landing.erase(landing.begin());  // the plane would have to turn sharply to reach the first point
    path.insert(path.end(), landing.begin(), landing.end());
    return path;
}
