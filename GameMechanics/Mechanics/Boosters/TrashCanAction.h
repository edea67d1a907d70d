#pragma once

#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"

// Removes one card from the table.
class TrashCanAction final : public BoosterAction {
public:
    explicit TrashCanAction(Card& targetCard) : BoosterAction(RewardType::TrashCan, targetCard) { DelayScroll = 2; }

    bool IsAnimating(const TableElement& element) const override;  // true for all elements that its follow-up moves show
    float SecondsCardStaysVisible(const Card& card) const override { return IsApplied() && &card == &TargetCard ? 1 : 0; }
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
