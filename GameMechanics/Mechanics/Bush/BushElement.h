#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Deal/CardRandomnessProvider.h"
#include "GameMechanics/Mechanics/Bush/BushSettings.h"
#include "GameMechanics/TableElements/TableElement.h"

class BushCardEffect;

// A bush that covers some cards, while other cards lie on it. When a card on the bush is played, the bush throws ivy (the Oyster effect)
// onto another card of the table. The bush leaves the table with the last card on it.
class BushElement final : public TableElement {
public:
    BushElement(SolitaireEngine& engine, BushSettings& settings);

    BushSettings& SettingsInfo;
    ::CardRandomnessProvider RandomnessProvider;  // the bush's own generator, which chooses the cards that get ivy

    bool HasCards() const;

    std::string Describe() const override;
    bool IgnoreForWinCondition() const override { return true; }
    void OnInitialized() override;
    void AddLastAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override;
    void OnCardSpawned(Card& card, BaseUserAction& owner) override;
    void OnCardDeSpawned(Card& card, BaseUserAction& owner) override;

private:
    void AddCard(Card& card);
    BushCardEffect* FindEffect(const Card& card) const;  // null if the card doesn't lie on this bush

    List<BushCardEffect*, 8> _effects;  // one for each card on the bush, including cards that have left the table
    CardEffectSettings _effectSettings;
};
