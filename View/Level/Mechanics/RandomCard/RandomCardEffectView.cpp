#include "View/Level/Mechanics/RandomCard/RandomCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"

COMPONENT(RandomCardEffectView, BaseCardEffectView, backgroundImage, questionMarkImage)

// Attaches the question mark to the card instead of its face, because the face is hidden.
void RandomCardEffectView::OnAttached() {
    Object().SetParent(CardViewRenderer->SquashTarget(), Keep::LocalPose);
    Object().SetActive(false);
    _isShown = false;
}

// A card with this effect is a surprise: a question mark lies on it until nothing covers the card any more. Then the question mark grows
// and fades out.
void RandomCardEffectView::UpdateView() {
    auto& card = *CardEffect->MyCard;
    bool isShown = card.InTable() && !card.IsOpen();
    if (isShown == _isShown)
        return;
    _isShown = isShown;

    bool isUncovered = !isShown && card.InTable();
    if (isUncovered) {
        PlayRevealAnimation();
        return;
    }
    Object().SetActive(isShown);
    for (auto& image : {backgroundImage, questionMarkImage}) {
        Tween::KillAll(*image);
        Tween::KillAll(image->Object());
        image->SetAlpha(1);
        image->Object().SetLocalScale(1);
    }
}

void RandomCardEffectView::PlayRevealAnimation() {
    TweenExtensions::DOSafeFade(backgroundImage, 0, 0.6f).OnComplete({*this, [this] { Object().SetActive(false); }});
    TweenExtensions::DOSafeFade(questionMarkImage, 0, 0.6f);
    Tween::Scale(questionMarkImage->Object(), 1.5f, 0.4f);
}
