#pragma once

#include "GameMechanics/Controllers/LevelRule.h"
#include "GameMechanics/Data/CardFilter.h"
#include "GameMechanics/UndoLog.h"

class Card;

// Counts the points that the player earns for an event by playing cards of one colour.
class CardsMasteryLevelController final : public LevelRule {
public:
    explicit CardsMasteryLevelController(SolitaireEngine& engine);

    int32_t TotalClaimedPoints = 0;
    int32_t LastClaimedPoints = 0;  // of the last move; the view resets it to 0
    Card* BaseCard = nullptr;       // the card that earned LastClaimedPoints
    ::CardFilter CardFilter;

    std::string Describe() const override;
    void OnUserAction(BaseUserAction& action) override;
    void OnUndoAction(BaseUndoAction& undo) override;

private:
    int32_t GetPoints(Card& card) const;

    UndoLog<int32_t> _totals;
};
