#include "View/Level/Mechanics/Boosters/BroomViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(BroomViewRenderer, Component, broomImage, dustImage)

// The broom comes in from the left, sweeps to and fro in the middle of the screen, and leaves on the right.
Routine BroomViewRenderer::Sweep(float screenWidth, float height) {
    Ref<SceneObject> broom = broomImage->Object();
    height += 0.4f * Object().Size().y * Object().LocalScale().y;  // so that the bristles reach the cards
    Object().SetLocalPosition({-0.75f * screenWidth, height});
    AudioManager::Instance().PlaySfx("Level/booster_move_in");
    co_await Tween::LocalMove(Object(), {0, height}, 0.6f);

    AudioManager::Instance().PlaySfx("Level/broom");
    co_await Seconds(0.1);
    StartRoutine(RaiseDust());
    for (auto [angle, seconds] : {std::pair{-20.0f, 0.1f}, {20, 0.2f}, {-10, 0.2f}, {0, 0.1f}})
        co_await Tween::LocalRotate(broom, {0, 0, angle}, seconds);
    co_await Seconds(0.1);

    AudioManager::Instance().PlaySfx("Level/booster_move_out");
    co_await Tween::LocalMove(Object(), {screenWidth, height}, 0.7f).Ease(Ease::InQuad);
}

Routine BroomViewRenderer::RaiseDust() {
    co_await Seconds(0.1);

    constexpr int LastSprite = 16;  // the sprites are called dust_0000 to dust_00016
    dustImage->Object().SetActive(true);
    for (int i = 0; i <= LastSprite; ++i) {
        dustImage->SetSprite(Compose("dust_000", i));
        co_await Seconds(0.03);
    }
    dustImage->Object().SetActive(false);
}
