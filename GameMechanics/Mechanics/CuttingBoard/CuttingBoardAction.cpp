#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoardAction.h"

#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoard.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/Restacking.h"

#include <algorithm>

CuttingBoardAction::CuttingBoardAction(::CuttingBoard& board) : StepAction(board), CuttingBoard(board) {}

// After every few moves, the board restacks its cards in a random order. Cards that were open go to the bottom, so that the player gets
// other cards to play.
void CuttingBoardAction::Step(SolitaireEngine&) {
    FillShuffleInfos();

    SeedBefore = CuttingBoard.RandomnessProvider.Seed();
    CuttingBoard.RandomnessProvider.Shuffle(ShuffleInfos);
    MoveOpenCardsToBottom();

    RestackCards();  // in the new order of ShuffleInfos
    CuttingBoard.Counter = CuttingBoard.SettingsInfo.ShuffleCounter;  // moves until the next time
}

// Fills ShuffleInfos with the cards on the board, and with everything that an undo has to restore.
void CuttingBoardAction::FillShuffleInfos() {
    auto& cards = CuttingBoard.MyCards();
    auto* playedCard = Restacking::FindPlayedCard(Parent);  // may still be in the table, but is about to leave it
    ShuffleInfos.reserve(cards.size());
    for (size_t i = 0; i < cards.size(); ++i) {
        auto& card = *cards[i];
        if (card.InTable() && &card != playedCard)
            ShuffleInfos.push_back({&card, card.SettingsInfo.BlockedBy, card.CardIndex, static_cast<int>(i)});
    }
}

// Moves the cards that are open now below the others, and reverses their order. Saved seeds depend on the exact order.
void CuttingBoardAction::MoveOpenCardsToBottom() {
    auto isOpen = [](auto& info) { return info.MyCard->IsOpen(); };
    auto firstCovered = std::stable_partition(ShuffleInfos.begin(), ShuffleInfos.end(), isOpen);
    std::reverse(ShuffleInfos.begin(), firstCovered);
}

// Draws the cards in the order of ShuffleInfos, the lowest one first, and finds out which of them cover each other now.
void CuttingBoardAction::RestackCards() {
    int drawingOrder = CuttingBoard.GetMinSiblingIndex();
    for (auto& info : ShuffleInfos) {
        auto& card = *info.MyCard;
        card.CardIndex = drawingOrder++;
        card.SettingsInfo.BlockedBy.clear();
        card.IgnoreViewUpdates = true;  // until an animation has shown the new order
    }

    CuttingBoard.UpdateOverlaps();
    auto overlap = [&](auto& one, auto& other) { return CuttingBoard.Overlap(one.IndexOnBoard, other.IndexOnBoard); };
    Restacking::RecalculateCovers(ShuffleInfos, overlap);
    _hasCoveredCards = std::any_of(ShuffleInfos.begin(), ShuffleInfos.end(), [](auto& info) { return !info.MyCard->IsOpen(); });
}

void CuttingBoardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    constexpr float SecondsUntilNewOrderIsSeen = 1.8f;
    AddActionsOfUncovered(engine, Restacking::FindUncoveredSelfActingCards(ShuffleInfos), SecondsUntilNewOrderIsSeen);
}

BaseUndoAction* CuttingBoardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<CuttingBoardUndoAction>(*this); }

void CuttingBoardAction::OnViewEnded(SolitaireEngine&) {
    for (auto& info : ShuffleInfos)
        info.MyCard->IgnoreViewUpdates = false;
}

void CuttingBoardUndoAction::ExecuteLogic(SolitaireEngine&) {
    Step.CuttingBoard.RandomnessProvider.OverrideSeed(Step.SeedBefore);
    for (auto& info : Step.ShuffleInfos) {
        info.MyCard->SettingsInfo.BlockedBy = info.BlockedBy;
        info.MyCard->CardIndex = info.CardIndex;
    }
}

bool CuttingBoardUndoAction::ExecuteUndoBeforeParent() const { return Restacking::ReturnsCoveringCard(Step.ShuffleInfos, Parent); }
