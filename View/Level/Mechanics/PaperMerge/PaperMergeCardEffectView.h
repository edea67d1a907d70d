#pragma once

#include "Engine/Tweens/Tween.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// View of half a parcel on a card. When the player merges two halves, the paper of one card flies to the other card, which then gets a
// crate. An undo lets the paper fly back.
class PaperMergeCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> paperImage;

    void UpdateView() override;

    Tween FlyTo(const ::CardViewRenderer& card);
    void FlyBackFrom(const ::CardViewRenderer& card);
    void Vanish();  // the paper fades out where it is

private:
    void OnAttached() override { _isFirstUpdate = true; }
    void OnDestroyed() override;
    bool HasLeftCard() const { return paperImage->Object().Parent() != &Object(); }
    Tween Fly(const ::CardViewRenderer& card, float turn);
    void AttachToCard();

    bool _isFirstUpdate = true, _isShown = false;
};
