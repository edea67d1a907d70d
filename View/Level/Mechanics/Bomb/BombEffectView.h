#pragma once

#include "Engine/Text/Label.h"
#include "View/Level/Effects/BaseCardEffectView.h"

// View of a bomb on a card, with a burning fuse and the number of moves until it explodes.
class BombEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> backgroundImage;
    Ref<Label> amountLabel;

    void UpdateView() override;

private:
    void OnAttached() override { _prevAmount = -1; }

    int _prevAmount = -1;  // -1: not shown yet
};
