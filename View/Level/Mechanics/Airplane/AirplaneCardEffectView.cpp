#include "View/Level/Mechanics/Airplane/AirplaneCardEffectView.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/AnimationExtensions.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Airplane/AirplaneCardEffect.h"
#include "View/Level/Mechanics/Airplane/RunwayCardEffectView.h"

COMPONENT(AirplaneCardEffectView, BaseCardEffectView, planeImage, planeAudioSource)

std::string AirplaneCardEffectView::NameOfPicture(std::string_view what, AirplaneColor color) {
    auto name = Compose(what, "_", NameOf(color));
    name[what.size() + 1] += 'a' - 'A';
    return name;
}

void AirplaneCardEffectView::OnAttached() {
    if (auto runway = RunwayCardEffectView::Find(*CardViewRenderer))
        runway->Park(*this);
    _airplaneSpriteNames.clear();
    for (int picture = 1; picture <= 3; ++picture)
        _airplaneSpriteNames.push_back(
            Compose(NameOfPicture("airplane", static_cast<AirplaneCardEffect&>(*CardEffect).Color()), "_", picture));
    planeImage->SetSprite(_airplaneSpriteNames[0]);
}

void AirplaneCardEffectView::StartFlying() {
    constexpr float SecondsAPicture = 1 / 30.0f;
    planeAudioSource->Play();
    Tween::KillAll(*planeImage);
    auto pictures = static_cast<float>(_airplaneSpriteNames.size());
    Tween::Run(SecondsAPicture * pictures,
               {*this,
                [this](float progress) {
                    auto count = _airplaneSpriteNames.size();
                    planeImage->SetSprite(_airplaneSpriteNames[static_cast<size_t>(progress * static_cast<float>(count)) % count]);
                }})
        .Ease(Ease::Linear)
        .Loop(-1)
        .On(*planeImage);
}

void AirplaneCardEffectView::StopFlying() {
    planeAudioSource->Stop();
    Tween::KillAll(*planeImage);
    planeImage->SetSprite(_airplaneSpriteNames[0]);
}

void AirplaneCardEffectView::TurnAlong() {
    constexpr float Inertia = 0.15f;
    auto way = Object().Position() - std::exchange(_lastPosition, Object().Position());
    if (way.Length() > 0.01f)
        AnimationExtensions::LerpRotation(Object(), Object().Position() + way, Time::Delta(), Inertia);
}

void AirplaneCardEffectView::FlyTo(Ref<::CardViewRenderer> card, std::vector<Vector3> points, float delay, float duration) {
    StopRoutines();
    Tween::KillAll(Object());
    if (_awaitedBy)
        _awaitedBy->SetSignaling(false);
    _awaitedBy = card ? RunwayCardEffectView::Find(*card) : Ref<RunwayCardEffectView>();
    if (_awaitedBy)
        _awaitedBy->SetSignaling(true);
    StartRoutine(Fly(card, std::move(points), delay, duration));
}

Routine AirplaneCardEffectView::Fly(Ref<::CardViewRenderer> card, std::vector<Vector3> points, float delay, float duration) {
    constexpr float InTheAir = 1.35f;
    StartFlying();
    co_await Seconds(delay);
    // Use the coordinates of the layer, because the layer moves along with the table.
    for (auto& point : points)
        point = Object().Parent()->ToLocal(point);
    float rise = duration / static_cast<float>(points.size()) / 2;
    _lastPosition = Object().Position();
    Tween::Scale(Object(), InTheAir, rise).Ease(Ease::InSine);
    if (card)
        Tween::Scale(Object(), 1, rise).Ease(Ease::InSine).Delay(duration - rise);
    co_await Tween::LocalPath(Object(), std::move(points), duration)
        .Ease(Ease::Linear)
        .OnUpdate({*this, &AirplaneCardEffectView::TurnAlong});

    StopFlying();
    if (_awaitedBy)
        _awaitedBy->SetSignaling(false);
    // The view of the card may have been created again meanwhile, including its plane.
    if (card && !card->GetEffectView(CardEffectType::Airplane))
        card->AddEffect(Ref<BaseCardEffectView>(this), true);
    else
        Object().Destroy();
}
