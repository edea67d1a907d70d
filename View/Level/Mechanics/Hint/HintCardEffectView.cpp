#include "View/Level/Mechanics/Hint/HintCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Hint/HintCardEffect.h"
#include "View/Level/LevelViewController.h"

COMPONENT(HintCardEffectView, BaseCardEffectView, hintImage)

// Makes the card glow. The first time, creates the effect and its view; they are kept for the next hint about the same card.
void HintCardEffectView::AddOrReactivateHint(Card& card, ::CardViewRenderer& view) {
    auto* hint = card.GetEffect(CardEffectType::Hint);
    if (hint) {
        hint->Reactivate();
    } else {
        hint = &HintCardEffect::CreateDefault(card);
        card.AddEffect(hint);
    }

    if (auto hintView = view.GetEffectView(CardEffectType::Hint))
        hintView->UpdateView();
    else
        view.AddEffect(*hint);
}

void HintCardEffectView::DeactivateHint(Card& card, LevelViewController& level) {
    if (auto* hint = card.GetEffect(CardEffectType::Hint))
        hint->Deactivate();

    auto view = level.GetCardViewRenderer(card.Id);
    auto hintView = view ? view->GetEffectView(CardEffectType::Hint) : Ref<BaseCardEffectView>();
    if (hintView)
        hintView->UpdateView();
}

// Puts the glow behind the whole card, so that it is also visible while the card lies face down.
void HintCardEffectView::OnAttached() {
    Object().SetParent(CardViewRenderer->Object(), Keep::LocalPose);
    Object().SetLocalPosition({});
    Object().SetLocalScale(1);
    Object().MoveToBack();
    Object().SetActive(false);
}

// Shows or hides the glow behind the card.
void HintCardEffectView::UpdateView() {
    bool isShown = !CardEffect->IsDeactivated;
    if (isShown == Object().IsActiveSelf())
        return;

    Object().SetActive(isShown);
    Tween::KillAll(*hintImage);
    hintImage->SetAlpha(0);
    if (isShown)
        TweenExtensions::DOSafeFade(hintImage, 0.5f, 0.4f).OnComplete({*this, &HintCardEffectView::Pulse});
}

// Lets the glow get brighter and darker until it is hidden.
void HintCardEffectView::Pulse() {
    auto pulse = Tween::Sequence().On(*hintImage);
    pulse.AppendInterval(0.4f).Append(TweenExtensions::DOSafeFade(hintImage, 1, 0.8f));
    pulse.AppendInterval(0.2f).Append(TweenExtensions::DOSafeFade(hintImage, 0.5f, 0.8f));
    pulse.Loop(-1, LoopKind::Yoyo);
}
