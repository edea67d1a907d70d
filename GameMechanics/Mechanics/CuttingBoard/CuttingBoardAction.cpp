#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoardAction.h"

#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoard.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/Restacking.h"

#include <algorithm>

CuttingBoardAction::CuttingBoardAction(::CuttingBoard& board) : StepAction(board), CuttingBoard(board) {}

void CuttingBoardAction::Step(SolitaireEngine&) {
    auto& cards = CuttingBoard.MyCards();
    auto* playedCard = Restacking::FindPlayedCard(Parent);
    List<int, 16> order;  // indices of MyCards(), the lowest card first
    for (int place = 0; place < static_cast<int>(cards.size()); ++place) {
        auto* card = cards[static_cast<size_t>(place)];
        if (card->InTable() && card != playedCard)
            order.push_back(place);
    }
    SeedBefore = CuttingBoard.RandomnessProvider.Seed();
    CuttingBoard.RandomnessProvider.Shuffle(order);

    // Cards that were open go to the bottom, in reverse order.
    auto isOpen = [&](int place) { return cards[static_cast<size_t>(place)]->IsOpen(); };
    auto firstCovered = std::stable_partition(order.begin(), order.end(), isOpen);
    std::reverse(order.begin(), firstCovered);

    int index = CuttingBoard.GetMinSiblingIndex();
    ShuffleInfos.reserve(order.size());
    for (int place : order) {
        auto& card = *cards[static_cast<size_t>(place)];
        ShuffleInfos.push_back({&card, card.SettingsInfo.BlockedBy, card.CardIndex, place});
        card.CardIndex = index++;
        card.SettingsInfo.BlockedBy.clear();
        card.IgnoreViewUpdates = true;
    }

    CuttingBoard.UpdateTouches();
    Restacking::RecalculateCovers(ShuffleInfos, [&](auto& above, auto& below) { return CuttingBoard.Touch(above.Place, below.Place); });
    _canBeSeen = std::any_of(ShuffleInfos.begin(), ShuffleInfos.end(), [](auto& info) { return !info.MyCard->IsOpen(); });
    CuttingBoard.Counter = CuttingBoard.SettingsInfo.ShuffleCounter;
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
