#include "View/Level/Popup/LogoAnimationView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(LogoAnimationView, Component, myImage, stitch, particleEffects, animator, animationClip)

// Dims the table, while a lantern lights up in an embroidery hoop and a thread runs once around it.
Routine LogoAnimationView::Animate() {
    myImage->SetAlpha(0);
    TweenExtensions::DOSafeFade(myImage, 0.7f, 0.4f);

    constexpr float SecondsUntilHoopLands = 0.45f;
    stitch->fillAmount = 0;
    TweenExtensions::DoFill(stitch, 1, 0.9f).Delay(SecondsUntilHoopLands).Ease(Ease::InOutSine);

    animator->Play(animationClip);
    for (auto& effect : particleEffects)
        effect->Play();
    co_await Seconds(Length());
    co_await NextFrame();  // draws the end of the animation before the caller fades it out
}
