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

// Starts the flight of a coin, star or the like to its counter.
void CollectingAnimation::Fly(Flight flight) {
    _flight = std::move(flight);
    _isFlying = true;

    bool hasStarted = StartRoutine(StartAnimation()).IsRunning();
    if (!hasStarted) {  // this object is inactive, so the player wouldn't see the flight
        DeliverAmount();
        Object().Destroy();
    }
}

// Disappears if the target of the flight was destroyed.
void CollectingAnimation::OnUpdate() {
    if (_isFlying && !_flight.target)
        Object().Destroy();
}

void CollectingAnimation::OnDisabled() {
    DeliverAmount();
    Object().Destroy();
}

// Moves the object away from its start, more and more slowly: upwards, or in a random direction for an explosion.
Routine CollectingAnimation::MoveAwayFromStart() {
    FreeRandom random;
    auto randomFactor = [&] { return static_cast<float>(random.NextDouble()) - 0.5f; };  // from -0.5 to 0.5
    bool isExplosion = _flight.expansionMode == ExpansionMode::EXPLOSION;
    float stepX = randomFactor() * moveHorizontalFactor;
    float stepY = isExplosion ? randomFactor() * moveUpFactor : moveUpFactor;

    float time = 0;
    float speed = 1;
    while (time < expansionDuration) {
        time += Time::FixedStep * animationSpeed;
        float speedX = isExplosion ? speed : 1;  // an object that flies upwards keeps its speed to the side
        Object().SetPosition(Object().Position() + Vector3{stepX * speedX, stepY * speed, 0});
        speed = std::exp(-4 * time / expansionDuration);
        co_await NextFixedStep();
    }
}

// A coin, star or the like springs away from its start and jumps to its counter. When it arrives, the counter shows the amount, and
// pulses in the next frame.
Routine CollectingAnimation::StartAnimation() {
    if (initialRevealDuration > 0)
        co_await Seconds(initialRevealDuration);
    co_await MoveAwayFromStart();
    OnExpansionDone();

    auto& object = Object();
    Vector3 targetPosition = _flight.target->Position();
    float duration = jumpDuration;
    if (duration <= 0) {
        constexpr float BaseSpeed = 750;  // in units per second
        float distance = (targetPosition - object.Position()).Length();
        duration = distance / (animationSpeed * BaseSpeed);
    }
    Tween::Scale(object, object.LocalScale() * (1 / scaleDiminutionFactor), duration);
    co_await Tween::Jump(object, targetPosition, 20, 1, duration).Ease(Ease::Linear);

    DeliverAmount();
    ImageExtensions::SetAlpha(object, 0, /*includeInactive=*/false);
    co_await NextFrame();

    Tween::KillAll(*_flight.target);
    TweenExtensions::DOFullScale(_flight.target, targetScale, 0.2f, 0.1f);
    if (_flight.playAudio)
        AudioManager::Instance().PlaySfx(SoundName);
    if (vibrate)
        VibrationManager::Vibrate();
    object.Destroy();
}
