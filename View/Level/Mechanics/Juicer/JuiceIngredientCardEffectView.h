#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A fruit on its card, as long as nothing is wrapped around both.
class JuiceIngredientCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> ingredientImage;

    void UpdateView() override;

private:
    void OnAttached() override;
};
