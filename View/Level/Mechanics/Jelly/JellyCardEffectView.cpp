#include "View/Level/Mechanics/Jelly/JellyCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Level/LevelViewController.h"

COMPONENT(JellyCardEffectView, CoverCardEffectView, redDestroyVfx, blackDestroyVfx)

// Attaches the jelly to the card instead of its face, because the face is hidden.
void JellyCardEffectView::OnAttached() {
    Object().SetParent(CardViewRenderer->SquashTarget());
    Object().SetLocalRotation({});
    Object().SetLocalPosition({});
    _isFirstUpdate = true;
}

bool JellyCardEffectView::IsRed() const {
    auto& filters = CardEffect->MySettings.CardFiltersList.CardFilters;
    return !filters.empty() && filters.front().TargetColor == CardColor::Red;
}

void JellyCardEffectView::UpdateImage() { freezeImage->SetSprite(IsRed() ? "jelly_red_1" : "jelly_black_1"); }

// Jelly hides a whole card: the card lies face down below it until a card of the right colour has removed the jelly. Jelly that appears
// during the level, because its card was uncovered, grows there; otherwise it is just drawn.
void JellyCardEffectView::UpdateView() {
    bool wasThere = _isThere;
    bool isFirstUpdate = _isFirstUpdate;
    _isThere = CardEffect->IsActive() && CardEffect->MyCard->IsOpen();
    _isFirstUpdate = false;

    Object().SetActive(_isThere);
    if (!_isThere) {
        // A copter, for example, has taken the card away together with its jelly. The jelly has kept the card face down until now.
        if (wasThere && MustLieFaceUp())
            CardViewRenderer->TurnFaceUp(0.25f, 0);
        return;
    }

    UpdateImage();
    CardViewRenderer->TurnFaceDownInstant();
    if (wasThere || isFirstUpdate)
        return;
    Tween::KillAll(*freezeImage);
    Tween::KillAll(Object());
    freezeImage->SetAlpha(1);
    Object().SetLocalScale(0.5f);
    TweenExtensions::DOFullScale(Object(), {1.05f, 1.05f, 1}, 0.2f, 0.1f);
}

void JellyCardEffectView::OnFaceUp() {
    if (_isThere)
        CardViewRenderer->TurnFaceDownInstant();
}

// Returns whether the card must lie face up when the jelly has gone. It stays face down if it was taken into the stock meanwhile, or if the
// cards of a bomb cover it.
bool JellyCardEffectView::MustLieFaceUp() const {
    auto& card = *CardEffect->MyCard;
    return card.InTable() ? card.IsOpen() : card.Controller.StockController.GetCardIndex(card) < 0;
}

// The player has removed the jelly: it bursts and fades out, and the card below turns face up.
void JellyCardEffectView::OnPlay() {
    _isThere = false;
    TweenExtensions::DOSafeFade(freezeImage, 0, 0.3f);
    if (MustLieFaceUp())
        CardViewRenderer->TurnFaceUp(0.25f, 0);

    auto& vfx = IsRed() ? redDestroyVfx : blackDestroyVfx;
    CardViewRenderer->ViewController->PlayBurst(vfx, *CardViewRenderer, {0.5f, 0.5f});
}
