#pragma once

#include "GameMechanics/CardEffects/AcquiredEffect.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Merges two halves of a parcel (PaperMergeCardEffect) into a box around the tapped card. Nothing remains on the other card.
class PaperMergeAction final : public BaseCardAction {
public:
    using BaseCardAction::BaseCardAction;

    Card* TargetCard = nullptr;  // the card with the other half; null if nothing was merged
    std::optional<AcquiredEffect> Crate;

    static Card* FindTargetCard(SolitaireEngine& engine, const Card& baseCard);

    bool CanPlay(SolitaireEngine& engine) const override;
    bool Success() const override { return TargetCard; }
    bool HasUndo() const override { return TargetCard; }
    bool ImpactCardMastery() const override { return false; }
    bool IsAnimating(const TableElement& element) const override;
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
};

class PaperMergeUndoAction final : public BaseUndoAction {
public:
    explicit PaperMergeUndoAction(PaperMergeAction& action) : Step(action) {}

    PaperMergeAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
