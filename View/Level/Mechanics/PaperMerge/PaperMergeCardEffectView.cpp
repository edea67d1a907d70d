#include "View/Level/Mechanics/PaperMerge/PaperMergeCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Level/LevelViewController.h"

COMPONENT(PaperMergeCardEffectView, BaseCardEffectView, paperImage)

// The paper is half a parcel that lies on a card. It fades out when it is merged with the other half.
void PaperMergeCardEffectView::UpdateView() {
    bool isShown = CardEffect->IsActive();
    float alpha = isShown ? 1 : 0;
    if (_isFirstUpdate) {
        _isFirstUpdate = false;
        _isShown = isShown;
        paperImage->SetAlpha(alpha);
        return;
    }

    if (HasLeftCard())  // it is flying to the other half, or back after an undo
        return;
    if (isShown == _isShown)
        return;
    _isShown = isShown;
    Tween::KillAll(*paperImage);
    TweenExtensions::DOSafeFade(paperImage, alpha, 0.4f);
}

// Turned by 180 degrees, this half of the parcel covers the part of the card that the other half leaves free.
Tween PaperMergeCardEffectView::FlyTo(const ::CardViewRenderer& card) { return Fly(card, 180); }

// Lets the paper fly to the card, above all others. `turn` is its angle on that card, in degrees. Also shows the paper again, because an
// undo may follow after it has faded out.
Tween PaperMergeCardEffectView::Fly(const ::CardViewRenderer& card, float turn) {
    auto& paper = paperImage->Object();
    Tween::KillAll(paper);
    Tween::KillAll(*paperImage);
    paperImage->SetAlpha(1);
    _isShown = true;

    paper.SetParent(CardViewRenderer->ViewController->popHolder);
    Tween::Rotate(paper, card.Object().Rotation().Degrees() + Vector3{0, 0, turn}, 0.4f);
    return Tween::Move(paper, card.Object().Position(), 0.6f);
}

// For an undo. If the paper was already back on its own card, invisible, it starts on the other card again.
void PaperMergeCardEffectView::FlyBackFrom(const ::CardViewRenderer& card) {
    if (!HasLeftCard()) {
        paperImage->Object().SetPosition(card.Object().Position());
        paperImage->Object().SetRotation(Quaternion::Of(card.Object().Rotation().Degrees() + Vector3{0, 0, 180}));
    }
    Fly(*CardViewRenderer, 0).OnComplete({*this, &PaperMergeCardEffectView::AttachToCard});
}

void PaperMergeCardEffectView::Vanish() {
    _isShown = false;
    TweenExtensions::DOSafeFade(paperImage, 0, 0.4f).OnComplete({*this, &PaperMergeCardEffectView::AttachToCard});
}

// Puts the paper back onto its own card after a flight.
void PaperMergeCardEffectView::AttachToCard() {
    auto& paper = paperImage->Object();
    paper.SetParent(Object());
    paper.SetLocalPosition({});
    paper.SetLocalRotation({});
    paper.SetLocalScale(1);
    UpdateView();
}

void PaperMergeCardEffectView::OnDestroyed() {
    if (paperImage)
        paperImage->Object().Destroy();
}
