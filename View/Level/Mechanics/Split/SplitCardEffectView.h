#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// Scissors on the line along which the card will part.
class SplitCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> cracks;

    void UpdateView() override { Object().SetActive(CardEffect->IsActive()); }
    void AddRoom(Rect& seen) const override;

private:
    void OnAttached() override;
};
