#pragma once

#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"

// Removes a card from the table, and all open cards of the same colour.
class BroomDeckCardAction final : public BoosterAction {
public:
    explicit BroomDeckCardAction(Card& targetCard) : BoosterAction(RewardType::Broom, targetCard) { DelayScroll = 2; }

    List<Card*, 8> AllTargets;  // in the order in which they leave

    float SecondsCardStaysVisible(const Card& card) const override { return AllTargets.Contains(const_cast<Card*>(&card)) ? 1 : 0; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void Apply(SolitaireEngine& engine) override;
    void AddFollowUps(SolitaireEngine& engine) override;
};

class BroomDeckCardUndoAction final : public BoosterUndoAction {
public:
    using BoosterUndoAction::BoosterUndoAction;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
