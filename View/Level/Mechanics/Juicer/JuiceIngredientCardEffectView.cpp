/*
 * Shows a fruit on a card: the sprite is chosen on attaching, and UpdateView() decides anew
 * whether the fruit is visible.
 */
#include "View/Level/Mechanics/Juicer/JuiceIngredientCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"

COMPONENT(JuiceIngredientCardEffectView, BaseCardEffectView, ingredientImage)

void JuiceIngredientCardEffectView::OnAttached() {
    bool isBanana = CardEffect->MySettings.JuiceIngredientType == JuiceIngredientType::Banana;
    ingredientImage->SetSprite(isBanana ? "juicer_card_banana" : "juicer_card_strawberry");
}

static bool IsWrapped(const Card& card) {
    for (auto type : {CardEffectType::PackedBox, CardEffectType::MagicPackedBox, CardEffectType::Oyster}) {
        auto* cover = card.GetEffect(type);
        // A cover without layers no longer hides the fruit, even if its effect is still on the
        // card. The cast is unchecked, so a type added to the list must be a CoverCardEffect.
        if (cover && cover->IsActive() && static_cast<CoverCardEffect*>(cover)->LayerCount > 0)
            return true;
    }
    return false;
}

void JuiceIngredientCardEffectView::UpdateView() {
    auto& card = *CardEffect->MyCard;
    Object().SetActive(card.InTable() && !IsWrapped(card));
}
