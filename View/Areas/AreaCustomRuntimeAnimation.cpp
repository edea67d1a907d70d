#include "View/Areas/AreaCustomRuntimeAnimation.h"

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(AreaCustomRuntimeAnimation, AreaPropAnimationBase, animationType, animationDuration, animationDelay, easing, offset)

void AreaCustomRuntimeAnimation::OnCreated() {
    AreaPropAnimationBase::OnCreated();
    _finalPosition = Object().LocalPosition();
}

// Lets the piece appear in the way that its template asks for. The other functions below set its state before and after that.
Tween AreaCustomRuntimeAnimation::Animate(float speed) {
    float duration = animationDuration / speed;
    Tween tween = Tween::Sequence();
    if (animationType == AreaAnimationType::Fill)
        tween = TweenExtensions::DoFill(Object().Get<AtlasImage>(), 1, duration);
    else if (animationType == AreaAnimationType::Anchor)
        tween = Tween::LocalMove(Object(), _finalPosition, duration);
    else if (animationType == AreaAnimationType::Fade)
        tween = TweenExtensions::DOSafeFade(Object().Get<Graphic>(), 1, duration);
    return tween.Ease(easing).Delay(animationDelay);
}

void AreaCustomRuntimeAnimation::ShowStart() {
    if (animationType == AreaAnimationType::Fill)
        Object().Get<AtlasImage>()->fillAmount = 0;
    else if (animationType == AreaAnimationType::Anchor)
        Object().SetLocalPosition(_finalPosition + offset);
    else if (animationType == AreaAnimationType::Fade)
        Object().Get<Graphic>()->SetAlpha(0);
}

void AreaCustomRuntimeAnimation::ShowEnd() {
    Object().SetLocalPosition(_finalPosition);
    if (auto image = Object().Find<AtlasImage>()) {
        image->fillAmount = 1;
        image->SetAlpha(1);
    }
}
