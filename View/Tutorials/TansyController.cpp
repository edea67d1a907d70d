/*
 * Breathing and blinking run endlessly from the start, and speech and waving are added on request.
 * Each motion moves its own parts of the figure, so they can overlap.
 */
#include "View/Tutorials/TansyController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Random/Random.h"

COMPONENT(TansyController, Component, body, head, rightArm, eyes, mouth)

void TansyController::OnStarted() {
    constexpr float Breath = 1.5f;
    // One way takes 1.5 seconds, so a full breath takes 3. The same duration and easing keep the
    // head in step with the body.
    Tween::Scale(body, Vector3{1, 1.015f, 1}, Breath).Ease(Ease::InOutSine).Loop(-1, LoopKind::Yoyo);
    Tween::LocalMoveY(head, head->LocalPosition().y + 3, Breath).Ease(Ease::InOutSine).Loop(-1, LoopKind::Yoyo);
    StartRoutine(Blink());
}

Routine TansyController::Blink() {
    FreeRandom random;
    while (true) {
        co_await Seconds(3 + 2 * random.NextDouble());
        eyes->SetSprite("tansy_eyes_closed");
        co_await Seconds(0.12);
        eyes->SetSprite("tansy_eyes_open");
    }
}

void TansyController::Speak(float seconds) { _speech = StartRoutine(MoveMouth(seconds)); }

Routine TansyController::MoveMouth(float seconds) {
    constexpr float Sound = 0.12f;
    constexpr const char* Mouths[] = {"tansy_mouth_open", "tansy_mouth_talk", "tansy_mouth_smile"};
    // Shows whole pictures only: 0.3 seconds give three of them, which take 0.36. With 0 or less,
    // only the closing smile is set.
    for (int i = 0; static_cast<float>(i) * Sound < seconds; ++i) {
        mouth->SetSprite(Mouths[i % 3]);
        co_await Seconds(Sound);
    }
    mouth->SetSprite("tansy_mouth_smile");
}

void TansyController::Wave() {
    auto wave = Tween::Sequence().On(*rightArm);
    // Each swing ends at zero rotation, not at the angle the arm had before.
    wave.Append(Tween::LocalRotate(rightArm, {0, 0, 10}, 0.2f)).Append(Tween::LocalRotate(rightArm, {}, 0.2f)).Loop(3);
}
