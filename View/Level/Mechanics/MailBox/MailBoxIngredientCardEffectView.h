#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A letter on its card. The seal shows what opens it.
class MailBoxIngredientCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> ingredientImage, imgCondition;

    void UpdateView() override { Object().SetActive(CardEffect->IsActive()); }

private:
    void OnAttached() override;
};
