#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A fruit on a card. It is hidden while the card is wrapped (PackedBox), or locked by ivy (Oyster).
class JuiceIngredientCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> ingredientImage;

    void UpdateView() override;

private:
    void OnAttached() override;
};
