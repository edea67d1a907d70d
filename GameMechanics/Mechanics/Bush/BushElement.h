#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/Mechanics/Bush/BushSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class BushCardEffect;

// A hedge that covers some cards. Other cards lie on it: when one of them is played, the hedge throws ivy onto another card. The hedge
// leaves the table with the last of them.
class BushElement final : public TableElement {
public:
    BushElement(SolitaireEngine& engine, BushSettings& settings);

    BushSettings& SettingsInfo;
    ::CardRandomnessProvider RandomnessProvider;  // its own, which chooses the cards that get ivy

    bool HasCards() const;

    std::string Describe() const override;
    bool IgnoreForWinCondition() const override { return true; }
    void OnInitialized() override;
    void AddLastAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    void OnCardSpawned(Card& card, BaseUserAction& owner) override;
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) override;

private:
    void AddCard(Card& card);
    BushCardEffect* FindEffect(const Card& card) const;  // null if the card doesn't lie on this hedge

    List<BushCardEffect*, 8> _effects;  // one for each card on the hedge, including cards that have left the table
    CardEffectSettings _effectSettings;
};
