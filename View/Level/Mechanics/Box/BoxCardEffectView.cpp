#include "View/Level/Mechanics/Box/BoxCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Box/BoxCardEffect.h"

COMPONENT(BoxCardEffectView, BaseCardEffectView, crate, longCurtain, shortCurtain, counterView)

// The box opens and closes by itself after some moves, and disappears when its card is played. A packed box is tied up, so it always
// looks closed.
void BoxCardEffectView::UpdateView() {
    auto& box = static_cast<BoxCardEffect&>(*CardEffect);
    counterView->SetText(std::to_string(box.Counter()));
    bool isPlayerChoosingCard = _isBoosterMode;  // for a booster; the box stays open meanwhile
    if (isPlayerChoosingCard)
        return;

    // If a new card covers this one, it turns face down, and the box on its face disappears with it. So don't fade out the box.
    bool isCovered = box.MyCard->InTable() && !box.MyCard->IsOpen();
    ShowBox(box.IsActive() || isCovered);

    bool isFirstCall = !_isOpen.has_value();
    bool looksOpen = box.IsOpen() && !_isPacked;
    ShowLid(looksOpen, isFirstCall ? 0 : 0.2f);

    // A moving lid (longCurtain) updates the card when the player can't see it. But if the box has opened and closed again before that
    // could be shown, the lid doesn't move, although the card may have changed.
    bool isLidMoving = Tween::ExistsFor(*longCurtain);
    if (!isLidMoving)
        RefreshCard();
}

void BoxCardEffectView::ShowPacked(bool isPacked) {
    _isPacked = isPacked;
    counterView->Object().Parent()->SetActive(!isPacked);
    UpdateView();
}

// Opens the box while the player chooses a card for a booster, so that the card below can be seen.
void BoxCardEffectView::OnShownBooster() {
    if (!CardEffect->IsActive())
        return;
    _isBoosterMode = true;
    ShowLid(/*isOpen=*/true, 0);  // also updates the card
}

// Shows or hides the whole box, at once when the box is first shown, and later with an animation.
void BoxCardEffectView::ShowBox(bool isShown) {
    float alpha = isShown ? 1 : 0;
    bool isBoxNew = !_isOpen.has_value();  // the box has never been shown yet, open or closed
    if (isBoxNew) {
        crate->alpha = alpha;
        _isShown = isShown;
        return;
    }
    if (isShown == _isShown)
        return;
    _isShown = isShown;

    Tween::KillAll(*crate);
    TweenExtensions::DoGroupFade(crate, alpha, 0.15f);
}

// Opens or closes the box: the slats in front of the card fade out or in. A magic box changes its card. So the card is updated while the
// slats hide it: before they fade out, or after they have faded in.
void BoxCardEffectView::ShowLid(bool isOpen, float duration) {
    if (_isOpen == isOpen)
        return;
    _isOpen = isOpen;

    auto& slats = longCurtain;
    auto& rolledUpSlats = shortCurtain;  // lie around the card while the box is open, and until it has closed
    Tween::KillAll(*slats);
    if (isOpen)
        RefreshCard();
    rolledUpSlats->SetAlpha(1);
    auto finish = [this] {
        bool hasClosed = !*_isOpen;
        if (hasClosed) {
            shortCurtain->SetAlpha(0);  // the rolled-up slats
            RefreshCard();
        }
    };

    float alpha = isOpen ? 0 : 1;
    if (duration > 0) {
        TweenExtensions::DOSafeFade(slats, alpha, duration).OnComplete({*this, finish});
    } else {
        slats->SetAlpha(alpha);
        finish();
    }
}
