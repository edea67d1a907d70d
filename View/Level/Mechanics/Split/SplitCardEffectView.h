#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// View of a split effect: scissors on the line where the card will be cut in two.
class SplitCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> cracks;

    void UpdateView() override { Object().SetActive(CardEffect->IsActive()); }
    void ExpandBounds(Rect& seen) const override;

private:
    void OnAttached() override;
};
