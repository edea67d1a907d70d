#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/Mechanics/Bush/BushSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class BushCardEffect;

// A hedge that lies over some cards and keeps them closed. Other cards lie on it: each of them throws ivy onto another card
// when it is played. The hedge goes with the last of them.
class BushElement final : public TableElement {
public:
    BushElement(SolitaireEngine& engine, BushSettings& settings);

    BushSettings& SettingsInfo;
    ::CardRandomnessProvider RandomnessProvider;  // its own: who gets the ivy

    bool HasCards() const;

    std::string Describe() const override;
    bool IgnoreForWinCondition() const override { return true; }
    void OnInitialized() override;
    void AddLastAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    void OnCardSpawned(Card& card, BaseUserAction& owner) override;
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) override;

private:
    void AddCard(Card& card);
    BushCardEffect* FindEffect(const Card& card) const;  // that it has put there

    List<BushCardEffect*, 8> _effects;  // one on each card that lies on it, also on those that have left the table
    CardEffectSettings _effectSettings;
};
