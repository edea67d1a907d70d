#pragma once

#include "View/Level/Mechanics/Box/BoxCardEffectView.h"

// A crate whose card has changed when it opens.
class MagicBoxCardEffectView final : public BoxCardEffectView {
private:
    void RefreshCard() override;
};
