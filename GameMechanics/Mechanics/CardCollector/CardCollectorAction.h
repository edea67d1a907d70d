#pragma once

#include "GameMechanics/Mechanics/CardCollector/CardCollector.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// A collector swallows the top waste card. With the last one it needs it releases its cards, or by itself, whatever it has
// had, when nothing else is left.
class CardCollectorAction final : public BaseCardAction {
public:
    CardCollectorAction(CardCollector& collector, Card* wasteCard, bool isAutoCreated)
        : BaseCardAction(collector),
          Collector(collector),
          WasteCard(wasteCard),
          IsAutoCreated(isAutoCreated) {}

    CardCollector& Collector;
    Card* const WasteCard;  // none when the waste is empty, or nobody tapped
    const bool IsAutoCreated;
    List<Card*, 8> SpawnCards;    // what it has released
    List<int32_t> BlockingCards;  // what it covered
    bool Triggered = false;       // it has released its cards and gone

    // Copters take off from where it lay; all others go into the stock.
    static bool IsTargetStock(const Card& card) {
        return card.CardType() != CardType::PropellerCard && card.CardType() != CardType::ZeppelinCard;
    }

    bool CanPlay(SolitaireEngine& engine) const override;
    bool Success() const override { return _canPlay; }
    bool HasUndo() const override { return _canPlay; }
    bool IsShowing(const TableElement& element) const override { return _canPlay && &element == &BaseCard; }
    bool ImpactCardMastery() const override { return false; }
    bool ShouldAcquireStockMutex() const override { return Triggered || BaseCardAction::ShouldAcquireStockMutex(); }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    void OnViewEnded(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnExecutedLogic(SolitaireEngine& engine) override;
    void FindAutoCompletedActions(SolitaireEngine& engine) override;

private:
    void Release(SolitaireEngine& engine);
    float SecondsUntilGone() const;

    bool _canPlay = false;
};

class CardCollectorUndoAction final : public BaseUndoAction {
public:
    explicit CardCollectorUndoAction(CardCollectorAction& action) : Step(action) {}

    CardCollectorAction& Step;

    bool IsBlocking() const override { return true; }
    bool IsShowing(const TableElement& element) const override { return &element == &Step.BaseCard; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
