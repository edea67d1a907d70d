#pragma once

#include "Engine/Tweens/Tween.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// Half a parcel on a card. When two halves are merged, the paper of one flies to the card that gets the crate. For an undo it flies back.
class PaperMergeCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> paperImage;

    void UpdateView() override;

    Tween FlyTo(const ::CardViewRenderer& card);
    void FlyHomeFrom(const ::CardViewRenderer& card);
    void Vanish();  // fades out where it is

private:
    void OnAttached() override { _isFirst = true; }
    void OnDestroyed() override;
    bool IsAway() const { return paperImage->Object().Parent() != &Object(); }
    Tween Fly(const ::CardViewRenderer& card, float turn);
    void LayDown();

    bool _isFirst = true, _isShown = false;
};
