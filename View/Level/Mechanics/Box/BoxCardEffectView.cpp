#include "View/Level/Mechanics/Box/BoxCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Box/BoxCardEffect.h"

COMPONENT(BoxCardEffectView, BaseCardEffectView, crate, longCurtain, shortCurtain, counterView)

void BoxCardEffectView::UpdateView() {
    auto& box = static_cast<BoxCardEffect&>(*CardEffect);
    counterView->SetText(std::to_string(box.Counter()));
    if (_isBoosterMode)
        return;

    // If a new card covers this one, the crate stays visible until this card has turned face down.
    bool isCovered = box.MyCard->InTable() && !box.MyCard->IsOpen();
    ShowCrate(box.IsActive() || isCovered);

    bool isFirstCall = !_isOpen;
    ShowLid(box.IsOpen() && !_isPacked, isFirstCall ? 0 : 0.2f);
    if (!Tween::ExistsFor(*longCurtain))
        RefreshCard();  // the box may have opened and closed again before that could be shown
}

void BoxCardEffectView::ShowPacked(bool isPacked) {
    _isPacked = isPacked;
    counterView->Object().Parent()->SetActive(!isPacked);
    UpdateView();
}

void BoxCardEffectView::OnShownBooster() {
    if (!CardEffect->IsActive())
        return;
    _isBoosterMode = true;
    ShowLid(/*isOpen=*/true, 0);  // also updates the card
}

void BoxCardEffectView::ShowCrate(bool isShown) {
    float alpha = isShown ? 1 : 0;
    bool isFirstCall = !_isOpen;  // ShowLid() sets it later
    if (isFirstCall)
        crate->alpha = alpha;
    if (isShown == _isShown)
        return;
    _isShown = isShown;

    Tween::KillAll(*crate);
    TweenExtensions::DoGroupFade(crate, alpha, 0.15f);
}

// Fades the slats (longCurtain) in or out. Updates the card below before they fade out, or after they have faded in, so that the player
// doesn't see how the card changes.
void BoxCardEffectView::ShowLid(bool isOpen, float duration) {
    if (_isOpen == isOpen)
        return;
    _isOpen = isOpen;

    Tween::KillAll(*longCurtain);
    if (isOpen)
        RefreshCard();
    shortCurtain->SetAlpha(1);
    auto finish = [this] {
        if (*_isOpen)
            return;
        shortCurtain->SetAlpha(0);
        RefreshCard();
    };

    float alpha = isOpen ? 0 : 1;
    if (duration > 0) {
        TweenExtensions::DOSafeFade(longCurtain, alpha, duration).OnComplete({*this, finish});
    } else {
        longCurtain->SetAlpha(alpha);
        finish();
    }
}
