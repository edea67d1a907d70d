#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// Makes an open card paler while it is out of reach: on a belt, or above the visible part of a tall level. Doesn't do so while another
// effect blocks the card.
class HiddenEffectView : public BaseCardEffectView {
public:
    void UpdateView() override;

private:
    float _alpha = -1;
};
