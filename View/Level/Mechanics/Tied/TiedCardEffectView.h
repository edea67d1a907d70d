#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

class TiedEffectConditionRenderer;

// Two ropes across a card, with up to four seals. The ropes fall off when the last seal has broken.
class TiedCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> topChain, bottomChain;
    Ref<TiedEffectConditionRenderer> topLeft, topRight, bottomLeft, bottomRight;

    void UpdateView() override;
    void OnPropellerAttached() override { Object().SetActive(false); }

private:
    void OnAttached() override;
    void ShowRopesInstant(bool areShown);
    void HideRopes();

    bool _areRopesShown = false;
};
