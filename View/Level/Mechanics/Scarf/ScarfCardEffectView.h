#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A scarf around a card. While the card lies on the table, a question mark replaces its rank.
class ScarfCardEffectView final : public BaseCardEffectView {
public:
    void UpdateView() override;

private:
    void OnAttached() override { _isFirstUpdate = true; }

    bool _isFirstUpdate = true;
};
