/*
 * Fades a white and a yellow image in, and out again in a second call. The flash is gone after
 * EndFlashAnimation(), so callers have to check their reference.
 */
#include "View/Level/Mechanics/Split/SplitFlashEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(SplitFlashEffectView, Component, yellowImage, whiteImage)

Tween SplitFlashEffectView::StartFlashAnimation(float flashDuration) {
    yellowImage->SetAlpha(0);
    whiteImage->SetAlpha(0);
    auto flash = Tween::Sequence().On(Object());
    // Both fades end after 30% of flashDuration. The light then stays on until
    // EndFlashAnimation().
    flash.Append(TweenExtensions::DOSafeFade(whiteImage, 1, 0.3f * flashDuration));
    flash.Join(TweenExtensions::DOSafeFade(yellowImage, 0.8f, 0.3f * flashDuration));
    return flash;
}

Tween SplitFlashEffectView::EndFlashAnimation(float duration) {
    auto flash = Tween::Sequence().On(Object());
    // White goes out before yellow: for a duration of 0.5, after 0.3 and 0.4. The flash is
    // destroyed after the longer fade.
    flash.Append(TweenExtensions::DOSafeFade(whiteImage, 0, 0.6f * duration));
    flash.Join(TweenExtensions::DOSafeFade(yellowImage, 0, 0.8f * duration));
    flash.OnComplete({*this, [this] { Object().Destroy(); }});
    return flash;
}
