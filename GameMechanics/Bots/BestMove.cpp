#include "GameMechanics/Bots/BestMove.h"

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>
#include <climits>

// Finds the moves for all cards that the player could tap now with success.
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

// A power-up on top of the waste pile takes the next card that the player taps, whatever its rank. So it is best used as a copter chooses
// its cards: for one that the player can hardly use. Returns the move for this card, or null if there is no power-up or no such card.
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

// Chooses among all playable cards as a copter would: prefers a card that fits few other open cards, and one that keeps others covered.
BestMove BestMove::GetPropellerLikeCardAction(SolitaireEngine& engine, const CardActions& actions) {
    List<Card*, 16> openCards;  // only for comparison: the chosen card needn't be one of them
    for (auto* card : engine.TableController.GetTableCards())
        if (card->IsOpen() && !card->Marked && card->CanBeUsedByPropeller())
            openCards.push_back(card);
    if (openCards.empty())
        return {};

    BestMove best{nullptr, actions};
    int highestWeight = INT_MIN;

    for (auto* action : actions) {
        auto& card = action->BaseCard;
        auto* wasteCard = engine.WastePileController.GetTopItem();
        int penaltyIfUseful =
            CardUtil::CalculateStreakPotentialPropellerWeight(openCards, wasteCard, card);  // 0, or below 0 if it fits others
        int uncoveredElements = CardUtil::GetNumberOfOnlyBlockingElements(engine, card);
        int weight = penaltyIfUseful + uncoveredElements;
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

// Returns a score for the elements that the card covers: 2 for each element that will be uncovered when this card has been played after
// playedBefore, and 1 for each other one. Inaccurate: an element under several cards only counts as uncovered if these are exactly all
// played cards. Keep this, because the numbers in the level files come from games that were played with it.
int ScoreUncovered(const SolitaireEngine& engine, int32_t cardId, const List<int32_t, 16>& playedBefore) {
    int score = 0;
    for (auto* element : engine.TableController.AllTableElements()) {
        auto& blockedBy = element->GetSettings().BlockedBy;
        if (blockedBy.empty() || !blockedBy.Contains(cardId))
            continue;

        bool isUncovered = blockedBy.size() == 1;
        if (!isUncovered && blockedBy.size() == playedBefore.size() + 1)
            isUncovered = std::all_of(playedBefore.begin(), playedBefore.end(), [&](int32_t id) { return blockedBy.Contains(id); });
        score += isUncovered ? 2 : 1;
    }
    return score;
}

// Calculates how many other candidates could be played in a row after candidates[start], and how much this would uncover. For example, of
// the ranks 3, 4, 4, 5 and 8, two can follow the 3: a 4 and the 5. Keep the inaccuracies below, because the numbers in the level files come
// from games that were played with them.
void CountStreak(const SolitaireEngine& engine, List<MaxStreakData, 16>& candidates, size_t start) {
    auto& candidate = candidates[start];
    auto* previous = candidate.card;
    List<int32_t, 16> chain;  // ids of the played cards, but inaccurately without the first one

    // The candidates are sorted by rank. Go through all others once, and continue with the lowest after the highest: an Ace follows a King.
    for (size_t i = (start + 1) % candidates.size(); i != start; i = (i + 1) % candidates.size()) {
        auto* next = candidates[i].card;
        if (previous->RankInfo.Rank != next->RankInfo.Rank) {
            // Inaccurate: also adds the score of the first card that doesn't fit any more, in the example the 8.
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

// Chooses the card after which the most other cards could be played in a row, and prefers rows that uncover more. Looks only at cards that
// can be played now. Only regular cards take part if there are any.
BestMove BestMove::GetBestCardAction(SolitaireEngine& engine, const CardActions& actions) {
    if (actions.empty())
        return {};
    // A power-up on top of the waste pile takes the next card, whatever its rank. So other rules choose this card.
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

    // CountStreak() needs the cards in the order of their ranks, to find those that can be played one after the other.
    std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.card->RankInfo.Rank < b.card->RankInfo.Rank; });
    for (size_t start = 0; start < candidates.size(); ++start)
        CountStreak(engine, candidates, start);
    std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.ActionValue() > b.ActionValue(); });

    BestMove best{candidates.front().action, {}};
    for (auto& candidate : candidates)
        best.alternatives.push_back(candidate.action);
    return best;
}
