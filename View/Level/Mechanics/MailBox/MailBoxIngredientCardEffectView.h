#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

// A letter on a card. The seal shows which cards open it.
class MailBoxIngredientCardEffectView final : public BaseCardEffectView {
public:
    Ref<AtlasImage> ingredientImage, imgCondition;

    void UpdateView() override { Object().SetActive(CardEffect->IsActive()); }

private:
    void OnAttached() override;
};
