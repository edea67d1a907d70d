#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"
#include "View/Level/Mechanics/CardDealer/CardDealerToasterView.h"

// View of a card dealer, drawn as a toaster on a napkin. The toaster stands on its card until it deals new cards.
class CardDealerEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> frameImage;
    Ref<CardDealerToasterView> toasterView;

    void UpdateView() override;
    void ExpandBounds(Rect& seen) const override;
    void OnPropellerAttached() override { Show(false); }

private:
    void OnAttached() override { _isFirstUpdate = true; }
    void Show(bool isThere);

    bool _isFirstUpdate = true;
};
