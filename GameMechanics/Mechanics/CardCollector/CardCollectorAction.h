#pragma once

#include "GameMechanics/Mechanics/CardCollector/CardCollector.h"
#include "GameMechanics/UserActions/BaseCardAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Lets a CardCollector take the top card of the waste pile. When the collector has enough cards, it leaves the table and
// releases new cards. If nothing else is left to play, the game creates this move by itself (isAutoCreated), and the collector
// releases its cards at once.
class CardCollectorAction final : public BaseCardAction {
public:
    CardCollectorAction(CardCollector& collector, Card* wasteCard, bool isAutoCreated)
        : BaseCardAction(collector),
          Collector(collector),
          WasteCard(wasteCard),
          IsAutoCreated(isAutoCreated) {}

    CardCollector& Collector;
    Card* const WasteCard;  // null if the waste pile is empty or isAutoCreated is true
    const bool IsAutoCreated;
    List<Card*, 8> SpawnCards;    // the cards that it has released
    List<int32_t> BlockingCards;  // ids of the elements that the collector covered
    bool Triggered = false;       // the collector has released its cards and left the table

    bool TakesWasteCard() const { return !IsAutoCreated; }  // otherwise it only releases its cards

    // Released cards go into the stock, except copters, which start from the collector's place.
    static bool IsTargetStock(const Card& card) {
        return card.CardType() != CardType::PropellerCard && card.CardType() != CardType::ZeppelinCard;
    }

    bool CanPlay(SolitaireEngine& engine) const override;
    bool Success() const override { return _canPlay; }
    bool HasUndo() const override { return _canPlay; }
    bool IsAnimating(const TableElement& element) const override { return _canPlay && &element == &BaseCard; }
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
    bool IsAnimating(const TableElement& element) const override { return &element == &Step.BaseCard; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
