#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// Leaves at the lower corners of a card that lies on a bush.
class BushCardEffectView final : public BaseCardEffectView {
public:
    void UpdateView() override { Object().SetActive(CardEffect->IsActive()); }
    void OnStartFlyIn(float duration, float delay) override;
};
