#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// Makes an open card paler while an element hides it. Doesn't do so while something else covers the card.
class HiddenEffectView : public BaseCardEffectView {
public:
    void UpdateView() override;

private:
    float _alpha = -1;
};
