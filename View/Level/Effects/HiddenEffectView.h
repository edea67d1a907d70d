#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// An open card that something hides is paler, as long as nothing else covers it.
class HiddenEffectView : public BaseCardEffectView {
public:
    void UpdateView() override;

private:
    float _alpha = -1;
};
