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
        auto* action = engine.CreateActionOfTap(*card);
        if (auto* cardAction = action ? action->AsCardAction() : nullptr; cardAction && cardAction->CanPlay(engine))
            actions.push_back(cardAction);
    }
}

// If a power-up is the top card of the waste pile, returns the move for the best card that a copter would choose. Otherwise, or if there
// is no such card, returns null.
static BaseCardAction* FindPowerUpAction(SolitaireEngine& engine, const CardActions& actions) {
    if (!dynamic_cast<PowerUpDeckCard*>(engine.WastePileController.GetTopItem()))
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
    int highest = INT_MIN;
    for (auto* action : actions) {
        auto& card = action->BaseCard;
        int weight = CardUtil::CalculateStreakPotentialPropellerWeight(targets, engine.WastePileController.GetTopItem(), card) +
                     CardUtil::GetNumberOfOnlyBlockingElements(engine, card);
        if (weight > highest) {
            highest = weight;
            best.action = action;
        }
    }
    return best;
}

namespace {
struct MaxStreakData {
    BaseCardAction* action;
    const CardWithRank* card;
    int MaxStreak = 0;
    int OpenCards = 0;

    int ActionValue() const { return MaxStreak + MaxStreak * OpenCards; }
};

// Returns a score for the elements that the card "current" covers: 2 for each element that is covered only by this card, or by exactly this
// card and all cards of the chain, and 1 for each other element.
int CountUncovered(const SolitaireEngine& engine, int32_t current, const List<int32_t, 16>& chain) {
    int sum = 0;
    for (auto* element : engine.TableController.AllTableElements()) {
        auto& blockedBy = element->GetSettings().BlockedBy;
        if (blockedBy.empty() || !blockedBy.Contains(current))
            continue;
        bool opens = blockedBy.size() == 1;
        if (!opens && blockedBy.size() == chain.size() + 1) {
            opens = true;
            for (int32_t id : chain)
                opens = opens && blockedBy.Contains(id);
        }
        sum += opens ? 2 : 1;
    }
    return sum;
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

    size_t count = candidates.size();
    for (size_t start = 0; start < count; ++start) {
        auto& data = candidates[start];
        auto* previous = data.card;
        List<int32_t, 16> chain;
        // Go through the other candidates in the order of their ranks, with the Ace after the King. Skip cards of the same rank.
        for (size_t i = (start + 1) % count; i != start; i = (i + 1) % count) {
            auto* current = candidates[i].card;
            if (previous->RankInfo.Rank != current->RankInfo.Rank) {
                data.OpenCards += CountUncovered(engine, current->Id, chain);
                chain.push_back(current->Id);
                if (!previous->RankInfo.IsSuccessive(current->RankInfo))
                    break;
                ++data.MaxStreak;
            }
            previous = current;
        }
    }
    std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.ActionValue() > b.ActionValue(); });
    BestMove best{candidates.front().action, {}};
    for (auto& candidate : candidates)
        best.alternatives.push_back(candidate.action);
    return best;
}
