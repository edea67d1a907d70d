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

// Puts the plane onto the runway of its card. If the view of the runway doesn't exist yet, it parks the plane itself later.
void AirplaneCardEffectView::OnAttached() {
    if (auto runway = RunwayCardEffectView::Find(*CardViewRenderer))
        runway->Park(*this);

    auto color = static_cast<AirplaneCardEffect&>(*CardEffect).Color();
    _airplaneSpriteNames.clear();
    for (int frame = 1; frame <= 3; ++frame)
        _airplaneSpriteNames.push_back(Compose(SpriteName("airplane", color), "_", frame));
    planeImage->SetSprite(_airplaneSpriteNames[0]);
}

// Starts the sound of the engine, and turns the propeller until StopFlying() is called.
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

// Turns the nose of the plane gradually into the direction in which the plane has moved since the last frame.
void AirplaneCardEffectView::RotateAlongPath() {
    auto movement = Object().Position() - _lastPosition;
    _lastPosition = Object().Position();

    constexpr float Inertia = 0.15f;
    if (movement.Length() > 0.01f)  // without a movement there is no direction
        AnimationExtensions::LerpRotation(Object(), Object().Position() + movement, Time::Delta(), Inertia);
}

// The lights of the target runway blink until the plane lands. If the plane is still on its way to another runway, that flight ends here.
void AirplaneCardEffectView::FlyTo(Ref<::CardViewRenderer> targetCard, std::vector<Vector3> path, float delay, float duration) {
    StopRoutines();
    Tween::KillAll(Object());

    if (_targetRunway)
        _targetRunway->SetSignaling(false);
    _targetRunway = targetCard ? RunwayCardEffectView::Find(*targetCard) : Ref<RunwayCardEffectView>();
    if (_targetRunway)
        _targetRunway->SetSignaling(true);

    StartRoutine(Fly(targetCard, std::move(path), delay, duration));
}

// Lets the plane fly along a path and land on the target card. If there is no target card, the path leads off the screen, and the plane
// disappears at its end.
Routine AirplaneCardEffectView::Fly(Ref<::CardViewRenderer> targetCard, std::vector<Vector3> path, float delay, float duration) {
    StartFlying();
    co_await Seconds(delay);

    // Make the path relative to the layer of the plane, which scrolls with the table.
    for (auto& point : path)
        point = Object().Parent()->ToLocal(point);
    _lastPosition = Object().Position();

    // The plane grows when it takes off, and shrinks again when it lands.
    constexpr float FlyingScale = 1.35f;
    float scaleDuration = duration / static_cast<float>(path.size()) / 2;
    Tween::Scale(Object(), FlyingScale, scaleDuration).Ease(Ease::InSine);
    if (targetCard)
        Tween::Scale(Object(), 1, scaleDuration).Ease(Ease::InSine).Delay(duration - scaleDuration);

    co_await Tween::LocalPath(Object(), std::move(path), duration)
        .Ease(Ease::Linear)
        .OnUpdate({*this, &AirplaneCardEffectView::RotateAlongPath});
    StopFlying();
    if (_targetRunway)
        _targetRunway->SetSignaling(false);

    // If the view of the card was created again during the flight, it already has a plane.
    bool canLand = targetCard && !targetCard->GetEffectView(CardEffectType::Airplane);
    if (canLand)
        targetCard->AddEffect(Ref<BaseCardEffectView>(this), /*reattach=*/true);
    else
        Object().Destroy();
}
