#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// Ice, with a drift of snow for each layer beyond the last.
class FreezeCardEffectView : public CoverCardEffectView {
public:
    TemplateRef freezeVfx;  // splinters

    void OnPlay() override;

private:
    void OnAttached() override;
    void UpdateImage() override;
};
