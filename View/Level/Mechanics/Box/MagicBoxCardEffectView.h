#pragma once

#include "View/Level/Mechanics/Box/BoxCardEffectView.h"

// View of a magic box, which gives its card a new rank each time it closes.
class MagicBoxCardEffectView final : public BoxCardEffectView {
private:
    void RefreshCard() override;
};
