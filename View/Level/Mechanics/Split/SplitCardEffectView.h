#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// Scissors on the line where the card will be cut in two.
class SplitCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> cracks;

    void UpdateView() override { Object().SetActive(CardEffect->IsActive()); }
    void ExpandBounds(Rect& seen) const override;

private:
    void OnAttached() override;
};
