#include "View/Rewards/CollectingAnimation.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/ImageExtensions.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Utility/Random/Random.h"

#include <cmath>

COMPONENT(CollectingAnimation, Component, initialRevealDuration, moveUpFactor, moveHorizontalFactor, scaleDiminutionFactor,
          expansionDuration, animationSpeed, jumpDuration, SoundName, vibrate, targetScale)

void CollectingAnimation::Fly(Flight flight) {
    _flight = std::move(flight);
    _isFlying = true;
    if (!StartRoutine(StartAnimation()).IsRunning()) {  // this object is inactive, so the player wouldn't see the flight
        Arrive();
        Object().Destroy();
    }
}

// Disappears if the target was destroyed.
void CollectingAnimation::OnUpdate() {
    if (_isFlying && !_flight.target)
        Object().Destroy();
}

void CollectingAnimation::OnDisabled() {
    Arrive();
    Object().Destroy();
}

Routine CollectingAnimation::Spread() {
    FreeRandom random;
    auto part = [&] { return static_cast<float>(random.NextDouble()) - 0.5f; };
    bool isExplosion = _flight.expansionMode == ExpansionMode::EXPLOSION;
    Vector3 step{part() * moveHorizontalFactor, isExplosion ? part() * moveUpFactor : moveUpFactor, 0};
    float speed = 1;
    for (float time = 0; time < expansionDuration;) {
        time += Time::FixedStep * animationSpeed;
        Object().SetPosition(Object().Position() + Vector3{isExplosion ? step.x * speed : step.x, step.y * speed, 0});
        speed = std::exp(-4 * time / expansionDuration);
        co_await NextFixedStep();
    }
}

Routine CollectingAnimation::StartAnimation() {
    if (initialRevealDuration > 0)
        co_await Seconds(initialRevealDuration);
    co_await Spread();
    OnExpansionDone();

    auto& me = Object();
    Vector3 goal = _flight.target->Position();
    float duration = jumpDuration > 0 ? jumpDuration : (goal - me.Position()).Length() / (animationSpeed * 750);
    Tween::Scale(me, me.LocalScale() * (1 / scaleDiminutionFactor), duration);
    co_await Tween::Jump(me, goal, 20, 1, duration).Ease(Ease::Linear);
    Arrive();
    ImageExtensions::SetAlpha(me, 0, false);
    co_await NextFrame();

    Tween::KillAll(*_flight.target);
    TweenExtensions::DOFullScale(_flight.target, targetScale, 0.2f, 0.1f);
    if (_flight.playAudio)
        AudioManager::Instance().PlaySfx(SoundName);
    if (vibrate)
        VibrationManager::Vibrate();
    me.Destroy();
}
