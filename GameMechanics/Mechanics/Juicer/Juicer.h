#pragma once

#include "GameMechanics/Mechanics/Juicer/JuicerSettings.h"
#include "GameMechanics/TableElements/CollectingElement.h"

// A glass that covers some cards until it is filled with the fruit of other cards.
class Juicer final : public CollectingElement {
public:
    static constexpr Vector2 Size{107, 289};  // always this size, whatever the level file says

    Juicer(SolitaireEngine& engine, JuicerSettings& settings);

    JuicerSettings& SettingsInfo;

    bool IsMine(const BaseCardEffect& ingredient) const override;
    void OnInitialized() override;

protected:
    RotatedRect CreateRotatedRect() const override;
    BaseCardEffect& CreateIngredientCardEffect(Card& card) override;
};
