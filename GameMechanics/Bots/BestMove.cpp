#include "GameMechanics/Bots/BestMove.h"

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>
#include <climits>

void BestMove::GetAvailableActions(SolitaireEngine& engine, CardActions& actions) {
    actions.clear();
    for (auto* card : engine.TableController.GetTableCards()) {
        if (!card->IsOpen())
            continue;

        auto* tapAction = engine.CreateActionOfTap(*card);
        auto* cardAction = tapAction ? tapAction->AsCardAction() : nullptr;
        if (cardAction && cardAction->CanPlay(engine))
            actions.push_back(cardAction);
    }
}

// If a power-up is the top card of the waste pile, returns the move for the best card that a copter would choose. Otherwise, or if there
// is no such card, returns null.
static BaseCardAction* FindPowerUpAction(SolitaireEngine& engine, const CardActions& actions) {
    bool isPowerUpOnTop = dynamic_cast<PowerUpDeckCard*>(engine.WastePileController.GetTopItem()) != nullptr;
    if (!isPowerUpOnTop)
        return nullptr;
    for (auto& candidate : PropellerAction::ChooseCardsSorted(engine))
        for (auto* action : actions)
            if (&action->BaseCard == candidate.Card)
                return action;
    return nullptr;
}

BestMove BestMove::GetRandomCardAction(SolitaireEngine& engine, const CardActions& actions) {
    if (actions.empty())
        return {};
    if (auto* action = FindPowerUpAction(engine, actions))
        return {action, {action}};
    return {engine.Free.Pick(actions), actions};
}

BestMove BestMove::GetPropellerLikeCardAction(SolitaireEngine& engine, const CardActions& actions) {
    List<Card*, 16> targets;
    for (auto* card : engine.TableController.GetTableCards())
        if (card->IsOpen() && !card->Marked && card->CanBeUsedByPropeller())
            targets.push_back(card);
    if (targets.empty())
        return {};

    BestMove best{nullptr, actions};
    int highestWeight = INT_MIN;

    for (auto* action : actions) {
        auto& card = action->BaseCard;
        int weight = CardUtil::CalculateStreakPotentialPropellerWeight(targets, engine.WastePileController.GetTopItem(), card) +
                     CardUtil::GetNumberOfOnlyBlockingElements(engine, card);
        if (weight > highestWeight) {
            highestWeight = weight;
            best.action = action;
        }
    }
    return best;
}

namespace {
// A card that can be played, and what follows from it.
struct MaxStreakData {
    BaseCardAction* action;
    const CardWithRank* card;
    int MaxStreak = 0;  // number of cards that can be played after this one, each onto the one before
    int OpenCards = 0;  // a score for what these cards cover, see ScoreUncovered()

    int ActionValue() const { return MaxStreak + MaxStreak * OpenCards; }
};

// Returns a score for the elements that the card covers: 2 for each element that is covered only by this card, or by exactly this card and
// all cards of the chain, and 1 for each other element.
int ScoreUncovered(const SolitaireEngine& engine, int32_t cardId, const List<int32_t, 16>& chain) {
    int score = 0;
    for (auto* element : engine.TableController.AllTableElements()) {
        auto& blockedBy = element->GetSettings().BlockedBy;
        if (blockedBy.empty() || !blockedBy.Contains(cardId))
            continue;

        bool isUncovered = blockedBy.size() == 1;
        if (!isUncovered && blockedBy.size() == chain.size() + 1)
            isUncovered = std::all_of(chain.begin(), chain.end(), [&](int32_t id) { return blockedBy.Contains(id); });
        score += isUncovered ? 2 : 1;
    }
    return score;
}

// Follows the candidates in the order of their ranks, beginning after the given one, with the Ace after the King. Skips cards of the same
// rank. Stops at the first gap.
void CountStreak(const SolitaireEngine& engine, List<MaxStreakData, 16>& candidates, size_t start) {
    auto& candidate = candidates[start];
    auto* previous = candidate.card;
    List<int32_t, 16> chain;
    for (size_t i = (start + 1) % candidates.size(); i != start; i = (i + 1) % candidates.size()) {
        auto* next = candidates[i].card;
        if (previous->RankInfo.Rank != next->RankInfo.Rank) {
            candidate.OpenCards += ScoreUncovered(engine, next->Id, chain);
            chain.push_back(next->Id);
            if (!previous->RankInfo.IsSuccessive(next->RankInfo))
                return;
            ++candidate.MaxStreak;
        }
        previous = next;
    }
}
}  // namespace

BestMove BestMove::GetBestCardAction(SolitaireEngine& engine, const CardActions& actions) {
    if (actions.empty())
        return {};
    if (auto* action = FindPowerUpAction(engine, actions))
        return {action, {action}};

    List<MaxStreakData, 16> candidates;
    for (auto* action : actions)
        if (action->BaseCard.CardType() == CardType::Regular)
            candidates.push_back({action, action->BaseCard.AsRanked()});
    if (candidates.empty())
        return {actions.front(), actions};
    if (candidates.size() == 1)
        return {candidates[0].action, {candidates[0].action}};

    std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.card->RankInfo.Rank < b.card->RankInfo.Rank; });
    for (size_t start = 0; start < candidates.size(); ++start)
        CountStreak(engine, candidates, start);
    std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.ActionValue() > b.ActionValue(); });

    BestMove best{candidates.front().action, {}};
    for (auto& candidate : candidates)
        best.alternatives.push_back(candidate.action);
    return best;
}
