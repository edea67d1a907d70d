#include "View/Level/Effects/BaseCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/CardEffects/CoverCardEffect.h"

COMPONENT(BaseCardEffectView, Component)
COMPONENT(CoverCardEffectView, BaseCardEffectView, freezeImage)

void BaseCardEffectView::Attach(BaseCardEffect& effect, ::CardViewRenderer& card) {
    CardEffect = &effect;
    CardViewRenderer = card;
    Object().SetParent(card.GetEffectViewHolder(), Keep::LocalPose);  // keeps the local pose, because the face may be turning or squashed
    OnAttached();
    UpdateView();
}

// Shows the layer that covers the card, for example ice, as long as the card has one.
void CoverCardEffectView::UpdateView() {
    if (!freezeImage)
        return;
    UpdateImage();
    if (!Tween::ExistsFor(*freezeImage))
        freezeImage->SetAlpha(CardEffect->IsActive() ? 1 : 0);
}

void CoverCardEffectView::OnFaceUp() {
    if (freezeImage && CardEffect->IsActive())
        TweenExtensions::DOSafeFade(freezeImage, 1, 0.3f);
}

void CoverCardEffectView::OnFaceDown() {
    if (freezeImage)
        TweenExtensions::DOSafeFade(freezeImage, 0, 0.3f);
}

// The player has removed a layer. Shows the next one, or fades out the last one.
void CoverCardEffectView::OnPlay() {
    if (static_cast<CoverCardEffect&>(*CardEffect).LayerCount > 0)
        UpdateView();
    else if (freezeImage)
        TweenExtensions::DOSafeFade(freezeImage, 0, 0.3f);
}
