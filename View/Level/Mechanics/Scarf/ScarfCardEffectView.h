#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A scarf round the card. As long as it lies on the table, a question mark stands in the place of its rank.
class ScarfCardEffectView final : public BaseCardEffectView {
public:
    void UpdateView() override;

private:
    void OnAttached() override { _isFirst = true; }

    bool _isFirst = true;
};
