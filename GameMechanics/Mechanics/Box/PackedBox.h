#pragma once

#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Box/BoxCardEffect.h"

// A wrapped box around a card. To unwrap it, the player uses up the top card of the waste pile, which must meet the condition in
// CardFiltersList or be a wildcard. From then on this effect behaves like a BoxCardEffect.
class PackedBox : public CoverCardEffect {
    CardEffectSettings _boxSettings;  // settings of the box inside, which keeps a reference to them

public:
    PackedBox(CardEffectSettings& settings, Card& card) : PackedBox(settings, card, CardEffectType::Box) {}

    // The box inside. It isn't in the card's list of effects, so this effect passes the events on to it.
    ::BoxCardEffect& BoxCardEffect;

    bool IsPacked() const { return LayerCount > 0; }

    bool IsActive() const override;
    std::string Describe() const override;
    void OnInitialized() override;
    bool CanPlayOnCard(Card& card) override;
    bool ShouldDeactivateOnPlay() const override { return false; }
    const char* RemoveSfx() const override { return "Level/unwrap_box"; }
    int GoalCount() const override { return BaseCardEffect::GoalCount(); }
    bool BlockGeneratorCounter() const override { return IsPacked(); }
    bool IsBlockingCardAction() const override { return !IsPacked() && BoxCardEffect.IsBlockingCardAction(); }
    bool CanBeUsedByAirplane() const override { return !IsPacked() && BoxCardEffect.IsOpen(); }
    void ChangeOwner(Card& newOwner) override;
    void Reactivate() override;
    void Deactivate() override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override { BoxCardEffect.OnUndoAction(undo); }
    void OnBuyWildcard(BuyWildcardAction& action) override;

    static std::string Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner);

protected:
    PackedBox(CardEffectSettings& settings, Card& card, CardEffectType inside);

    static std::string ValidateWrapping(const CardEffectSettings& settings, std::string_view errorName, std::string_view filterName);
};
