#include "View/Level/ToolHint.h"

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"

Routine ToolHint::Play(Ref<SceneObject> picture, float delay) {
    auto rest = picture->LocalPosition();
    Finally end([picture, rest] {
        if (!picture)
            return;
        Tween::KillAll(*picture);
        picture->SetLocalPosition(rest);
        picture->SetLocalRotation({});
        picture->SetLocalScale(1);
    });
    co_await Seconds(delay);
    Tween::Scale(picture, 1.05f, 0.2f);
    Tween::LocalJump(picture, rest, 30, 1, 0.4f);
    co_await Tween::LocalRotate(picture, {0, 5, -5}, 0.2f);
    co_await Tween::LocalRotate(picture, {0, -5, 5}, 0.2f);
    Tween::Scale(picture, 1, 0.2f);
    co_await Tween::LocalRotate(picture, {}, 0.2f);
    co_await Seconds(0.3);
}
