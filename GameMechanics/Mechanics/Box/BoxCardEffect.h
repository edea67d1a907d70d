#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/OpenCloseCycle.h"

// A box around a card. The box opens and closes by itself after fixed numbers of moves, which only count while nothing lies on the card.
// While the box is closed, the card can't be played. If the player buys a wildcard, the box opens early.
class BoxCardEffect : public BaseCardEffect {
public:
    BoxCardEffect(CardEffectSettings& settings, Card& card);

    bool IsOpen() const { return _lid.IsOpen(); }
    int Counter() const { return _lid.Counter(); }  // moves until it opens or closes

    bool IsActive() const override;
    std::string Describe() const override { return _lid.Describe(); }
    void OnInitialized() override;
    bool IsBlockingCardAction() const override { return !IsOpen() && IsActive(); }
    bool CanBeDeactivatedByPropeller() const override { return true; }
    bool CanBeUsedByBooster(RewardType) const override;
    bool CanBeUsedByPowerUp(RewardType) const override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override { _lid.Restore(undo); }
    void OnBuyWildcard(BuyWildcardAction& action) override;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

private:
    OpenCloseCycle _lid;
};
