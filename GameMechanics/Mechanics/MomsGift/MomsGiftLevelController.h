#pragma once

#include "GameMechanics/Controllers/LevelRule.h"

class Card;

// What a level begins with after wins in a row.
class MomsGiftLevelController final : public LevelRule {
public:
    using LevelRule::LevelRule;

    const List<Card*>& StartExtraCards() const { return _startExtraCards; }  // on top of the stock, the next one last

    std::string Describe() const override { return {}; }
    void OnStockGenerated() override;
    void OnDealt() override;

private:
    int _startingExtraCardsCount = 0;
    List<Card*> _startExtraCards;
};
