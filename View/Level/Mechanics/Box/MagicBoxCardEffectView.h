#pragma once

#include "View/Level/Mechanics/Box/BoxCardEffectView.h"

// A crate whose card gets a new rank while it is closed.
class MagicBoxCardEffectView final : public BoxCardEffectView {
private:
    void RefreshCard() override;
};
