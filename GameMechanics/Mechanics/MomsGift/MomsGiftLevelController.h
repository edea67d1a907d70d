#pragma once

#include "GameMechanics/Controllers/LevelRule.h"

class Card;

// Gives the player Mom's Gift, a bonus at the start of a level after several wins in a row.
class MomsGiftLevelController final : public LevelRule {
public:
    using LevelRule::LevelRule;

    const List<Card*>& StartExtraCards() const { return _startExtraCards; }  // the top cards of the stock; the last one is drawn next

    std::string Describe() const override { return {}; }
    void OnStockGenerated() override;
    void OnDealt() override;

private:
    int _startingExtraCardsCount = 0;
    List<Card*> _startExtraCards;
};
