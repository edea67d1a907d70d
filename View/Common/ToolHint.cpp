#include "View/Common/ToolHint.h"

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"

// Lets the picture of a tool jump and rock, to show the player that it can help now.
Routine ToolHint::Play(Ref<SceneObject> picture, float delay) {
    auto originalPosition = picture->LocalPosition();
    Finally restorePicture([picture, originalPosition] {
        if (!picture)
            return;
        Tween::KillAll(*picture);
        picture->SetLocalPosition(originalPosition);
        picture->SetLocalRotation({});
        picture->SetLocalScale(1);
    });

    co_await Seconds(delay);
    Tween::Scale(picture, 1.05f, 0.2f);
    Tween::LocalJump(picture, originalPosition, 30, 1, 0.4f);
    co_await Tween::LocalRotate(picture, {0, 5, -5}, 0.2f);
    co_await Tween::LocalRotate(picture, {0, -5, 5}, 0.2f);
    Tween::Scale(picture, 1, 0.2f);
    co_await Tween::LocalRotate(picture, {}, 0.2f);
    co_await Seconds(0.3);
}

// Shakes the picture, to show that a tap had no effect.
void ToolHint::Refuse(SceneObject& picture) {
    Tween::KillAll(picture);
    picture.SetLocalRotation({});
    Tween::ShakeRotation(picture, {0, 0, 10}, 0.4f, {.swings = 10, .randomness = 95});
    AudioManager::Instance().PlaySfx("Level/card_shake");
}
