#pragma once

#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"

// Throws a card away.
class TrashCanAction final : public BoosterAction {
public:
    explicit TrashCanAction(Card& targetCard) : BoosterAction(RewardType::TrashCan, targetCard) { DelayScroll = 2; }

    bool IsShowing(const TableElement& element) const override;  // what its cards meet on their way into the bin
    float SecondsWith(const Card& card) const override { return IsApplied() && &card == &TargetCard ? 1 : 0; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void Apply(SolitaireEngine& engine) override;
    void AddFollowUps(SolitaireEngine& engine) override;
};

class TrashCanUndoAction final : public BoosterUndoAction {
public:
    using BoosterUndoAction::BoosterUndoAction;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
