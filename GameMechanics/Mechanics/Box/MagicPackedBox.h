#pragma once

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Box/PackedBox.h"

// A magic box that has to be unwrapped first (see PackedBox).
class MagicPackedBox final : public PackedBox {
public:
    MagicPackedBox(CardEffectSettings& settings, Card& card) : PackedBox(settings, card, CardEffectType::MagicBox) {}

    void OnInitialized() override;
    bool IsApplicableOnCard(Card& card) const override { return BoxCardEffect.IsApplicableOnCard(card); }

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);
};
