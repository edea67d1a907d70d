#pragma once

#include "Engine/Text/Label.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// A bomb with its fuse burning and the moves that are left.
class BombEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> backgroundImage;
    Ref<Label> amountLabel;

    void UpdateView() override;

private:
    void OnAttached() override { _prevAmount = -1; }

    int _prevAmount = -1;  // before the first time
};
