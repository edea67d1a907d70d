#pragma once

#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class CoverCardEffect;

// Removes a layer of a CoverCardEffect from a card of the table. This uses up the top card of the waste pile. The card of the
// table stays where it is.
class CoverCardAction : public BaseCardAction {
public:
    CoverCardAction(CoverCardEffect& sourceEffect, Card& baseCard, Card* wastedCard)
        : BaseCardAction(baseCard),
          SourceEffect(sourceEffect),
          WastedCard(wastedCard) {}

    CoverCardEffect& SourceEffect;
    Card* const WastedCard;  // null if the waste pile was empty

    bool CanPlay(SolitaireEngine& engine) const override;
    bool Success() const override { return _hasRemovedLayer; }
    bool HasUndo() const override { return _hasRemovedLayer; }
    bool IsAnimating(const TableElement& element) const override;
    bool ImpactCardMastery() const override { return false; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    virtual bool HasEndViewDelay() const { return true; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    bool _hasRemovedLayer = false;
};

class UndoCardCoverAction final : public BaseUndoAction {
public:
    UndoCardCoverAction(CoverCardEffect& sourceEffect, Card& baseCard, Card& wastedCard)
        : SourceEffect(sourceEffect),
          OriginalCard(baseCard),
          WastedCard(wastedCard) {}

    CoverCardEffect& SourceEffect;
    Card& OriginalCard;
    Card& WastedCard;

    bool IsBlocking() const override { return true; }
    bool IsAnimating(const TableElement& element) const override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
