#include "View/Level/Mechanics/MagicArea/MagicAreaCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(MagicAreaCardEffectView, Component, spiceImages)

// The grains of spice appear one after the other, cover the rank for a moment, and disappear in the opposite order.
Routine MagicAreaCardEffectView::PlayAnimation() {
    constexpr float Interval = 0.15f;
    auto fade = [](auto& image, float alpha, float delay) {
        TweenExtensions::DOSafeFade(image, alpha, 0.3f).Ease(Ease::Linear).Delay(delay);
    };

    float delay = 0;
    for (auto& image : spiceImages) {
        image->SetAlpha(0);
        fade(image, 1, delay);
        delay += Interval;
    }
    co_await Seconds(1.1);

    for (auto& image : spiceImages) {  // the first image fades out last
        delay -= Interval;
        fade(image, 0, delay);
    }
    co_await Seconds(1.2);
    Object().Destroy();
}
