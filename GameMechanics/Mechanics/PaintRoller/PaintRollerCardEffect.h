#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/CardEffects/PrivateDeck.h"

// Gives its card a new rank after every move.
class PaintRollerCardEffect final : public BaseCardEffect {
public:
    using BaseCardEffect::BaseCardEffect;

    void OnInitialized() override;
    bool IsActive() const override;
    std::string Describe() const override;
    bool IsApplicableOnCard(Card& card) const override;
    bool CanBeDeactivatedByPropeller() const override { return true; }
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    PrivateDeck _deck;
};
