#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// View of ice on a card. Each layer except the last adds a drift of snow.
class FreezeCardEffectView : public CoverCardEffectView {
public:
    TemplateRef freezeVfx;  // flying splinters

    void OnPlay() override;

private:
    void OnAttached() override;
    void UpdateImage() override;
};
