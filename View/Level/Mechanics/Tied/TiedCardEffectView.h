#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

class TiedEffectConditionRenderer;

// Two ropes across the card with up to four seals. With the last seal the ropes fall off.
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
