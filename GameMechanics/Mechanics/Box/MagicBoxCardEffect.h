#pragma once

#include "GameMechanics/CardEffects/PrivateDeck.h"
#include "GameMechanics/Mechanics/Box/BoxCardEffect.h"

// A box that gives its card a new rank each time the box closes.
class MagicBoxCardEffect final : public BoxCardEffect {
public:
    using BoxCardEffect::BoxCardEffect;

    bool IsApplicableOnCard(Card& card) const override;
    std::string Describe() const override;
    void OnInitialized() override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    PrivateDeck _deck;
};
