#include "View/Level/Mechanics/Airplane/AirplaneCardEffectView.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/AnimationExtensions.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Airplane/AirplaneCardEffect.h"
#include "View/Level/Mechanics/Airplane/RunwayCardEffectView.h"

COMPONENT(AirplaneCardEffectView, BaseCardEffectView, planeImage, planeAudioSource)

std::string AirplaneCardEffectView::SpriteName(std::string_view what, AirplaneColor color) {
    auto name = Compose(what, "_", NameOf(color));
    auto& firstLetterOfColor = name[what.size() + 1];
    firstLetterOfColor += 'a' - 'A';  // the names of sprites are in lower case
    return name;
}

void AirplaneCardEffectView::OnAttached() {
    if (auto runway = RunwayCardEffectView::Find(*CardViewRenderer))
        runway->Park(*this);

    auto color = static_cast<AirplaneCardEffect&>(*CardEffect).Color();
    _airplaneSpriteNames.clear();
    for (int frame = 1; frame <= 3; ++frame)
        _airplaneSpriteNames.push_back(Compose(SpriteName("airplane", color), "_", frame));
    planeImage->SetSprite(_airplaneSpriteNames[0]);
}

void AirplaneCardEffectView::StartFlying() {
    planeAudioSource->Play();
    Tween::KillAll(*planeImage);

    constexpr float FrameSeconds = 1 / 30.0f;
    auto showFrame = [this](float progress) {
        auto count = _airplaneSpriteNames.size();
        auto frame = static_cast<size_t>(progress * static_cast<float>(count)) % count;
        planeImage->SetSprite(_airplaneSpriteNames[frame]);
    };
    float duration = FrameSeconds * static_cast<float>(_airplaneSpriteNames.size());
    Tween::Run(duration, {*this, showFrame}).Ease(Ease::Linear).Loop(-1).On(*planeImage);
}

void AirplaneCardEffectView::StopFlying() {
    planeAudioSource->Stop();
    Tween::KillAll(*planeImage);
    planeImage->SetSprite(_airplaneSpriteNames[0]);
}

void AirplaneCardEffectView::RotateAlongPath() {
    auto movement = Object().Position() - _lastPosition;
    _lastPosition = Object().Position();

    constexpr float Inertia = 0.15f;
    if (movement.Length() > 0.01f)
        AnimationExtensions::LerpRotation(Object(), Object().Position() + movement, Time::Delta(), Inertia);
}

void AirplaneCardEffectView::FlyTo(Ref<::CardViewRenderer> card, std::vector<Vector3> points, float delay, float duration) {
    StopRoutines();
    Tween::KillAll(Object());

    if (_targetRunway)
        _targetRunway->SetSignaling(false);
    _targetRunway = card ? RunwayCardEffectView::Find(*card) : Ref<RunwayCardEffectView>();
    if (_targetRunway)
        _targetRunway->SetSignaling(true);

    StartRoutine(Fly(card, std::move(points), delay, duration));
}

Routine AirplaneCardEffectView::Fly(Ref<::CardViewRenderer> card, std::vector<Vector3> points, float delay, float duration) {
    StartFlying();
    co_await Seconds(delay);

    // Use the coordinates of the layer, because the layer moves along with the table.
    for (auto& point : points)
        point = Object().Parent()->ToLocal(point);
    _lastPosition = Object().Position();

    constexpr float FlyingScale = 1.35f;
    float scaleDuration = duration / static_cast<float>(points.size()) / 2;
    Tween::Scale(Object(), FlyingScale, scaleDuration).Ease(Ease::InSine);
    if (card)
        Tween::Scale(Object(), 1, scaleDuration).Ease(Ease::InSine).Delay(duration - scaleDuration);
    co_await Tween::LocalPath(Object(), std::move(points), duration)
        .Ease(Ease::Linear)
        .OnUpdate({*this, &AirplaneCardEffectView::RotateAlongPath});

    StopFlying();
    if (_targetRunway)
        _targetRunway->SetSignaling(false);
    // The view of the card may have been created again meanwhile, including its plane.
    if (card && !card->GetEffectView(CardEffectType::Airplane))
        card->AddEffect(Ref<BaseCardEffectView>(this), /*reattach=*/true);
    else
        Object().Destroy();
}
