#include "GameMechanics/Cards/CardUtil.h"

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Utility/Contains.h"

#include <algorithm>

// For cards that split into two: the ranks of the halves add up to the rank of the card. No two ranks add up to an
// Ace, which is 1, so it splits into an Ace and a King.
List<CardRankPairs, 13> CardUtil::GetPossiblePairs(int rank) {
    constexpr int Ace = 1, King = 13;
    // Neither half may be above a King. This only matters for ranks above 13, which no card has now.
    int lowest = std::max(Ace, rank - King);
    int highest = std::min(King, rank - Ace);

    List<CardRankPairs, 13> pairs;
    for (int first = lowest; first <= highest; ++first)
        pairs.push_back({first, rank - first});
    if (pairs.empty())
        pairs = {{Ace, King}, {King, Ace}};
    return pairs;
}

// Returns how many cards and other elements would be uncovered if this element left the table.
int CardUtil::GetNumberOfOnlyBlockingElements(SolitaireEngine& engine, const TableElement& element) {
    int count = 0;
    for (auto* other : engine.TableController.AllTableElements()) {
        auto& blockedBy = other->GetSettings().BlockedBy;  // without covers that have left the table
        bool isOnlyCover = blockedBy.size() == 1 && blockedBy.front() == element.Id;
        if (other->IsInPlay() && isOnlyCover)
            ++count;
    }
    return count;
}

namespace {
// Returns how many layers of elements lie under the element. If there are several ways down to an element, only the first one is followed,
// so the result can be too small. Don't correct this: copters choose their cards by it, and saved seeds must reproduce the same game.
int CountLayersBelow(SolitaireEngine& engine, const TableElement& element, std::vector<int32_t>& visited) {
    int layers = 0;
    for (auto* other : engine.TableController.AllTableElements()) {
        bool isDirectlyBelow = other->IsInPlay() && other->GetSettings().BlockedBy.Contains(element.Id);
        if (!isDirectlyBelow)
            continue;

        layers = std::max(layers, 1);
        bool wasVisited = Contains(visited, other->Id);
        if (wasVisited)
            continue;
        visited.push_back(other->Id);
        layers = std::max(layers, 1 + CountLayersBelow(engine, *other, visited));
    }
    return layers;
}
}  // namespace

int CardUtil::GetBlockedDepth(SolitaireEngine& engine, const TableElement& element) {
    std::vector<int32_t> visited;
    return CountLayersBelow(engine, element, visited);
}

namespace {
// Adds everything that lies under the element to `found`: what it covers, what lies below that, and so on.
void AddBlockedElements(const TableElementSettings& element, const List<const TableElementSettings*>& others,
                        List<const TableElementSettings*>& found) {
    for (auto* other : others) {
        bool isBlocked = other != &element && other->BlockedBy.Contains(element.Id);
        if (!isBlocked || found.Contains(other))
            continue;
        found.push_back(other);
        AddBlockedElements(*other, others, found);
    }
}
}  // namespace

List<const TableElementSettings*> CardUtil::FindAllBlockedElements(const TableElementSettings& element,
                                                                   const List<const TableElementSettings*>& others) {
    List<const TableElementSettings*> found;
    AddBlockedElements(element, others, found);
    return found;
}

// A copter should leave the cards that the player can still use. So the weight, by which it chooses its target, falls by 100 if the player
// can tap the target now, and by 10 for each open card onto which the target could be played later.
int CardUtil::CalculateStreakPotentialPropellerWeight(const List<Card*, 16>& openCards, Card* pileCard, Card& targetCard) {
    int weight = 0;
    // checkOverrideEffects: if the target has jelly, only the colour counts, because the first tap just removes the jelly.
    if (pileCard && targetCard.CanPlayOnOtherCard(*pileCard, /*checkOverrideEffects=*/true))
        weight -= 100;

    for (auto* card : openCards) {
        if (card->Id == targetCard.Id)
            continue;
        // To play a target with jelly, the player needs the right colour for the first tap, and the right rank for the second one.
        bool fitsRank = targetCard.CanPlayOnOtherCard(*card, /*checkOverrideEffects=*/false);
        if (fitsRank && targetCard.CanPlayOnOtherCard(*card, /*checkOverrideEffects=*/true))
            weight -= 10;
    }
    return weight;
}

// Chooses a random place for a card that is dealt during play, in the part of the area that lies on the table. For example, an area from
// x = 400 to 500 ends at the edge of the table, at 450.
Vector3 CardUtil::GetRandomPlace(CardRandomnessProvider& random, const SpawnRect& area) {
    // `border` is the distance from the middle of the table to its edges. 1e6 is no edge, it only keeps the number small enough for an int.
    // If the whole area is off the table, low is above high, and the card may lie off the table, too. Don't correct this: saved seeds must
    // reproduce the same game.
    auto drawCoordinate = [&](float middle, float size, float border) {
        int low = static_cast<int>(std::clamp(middle - size * 0.5f, -border, 1e6f));
        int high = static_cast<int>(std::clamp(middle + size * 0.5f, -1e6f, border));
        return static_cast<float>(random.RangeOrMin(low, high));
    };
    // Draw x before y: saved seeds must reproduce the same game.
    float x = drawCoordinate(area.x, area.width, 450);
    float y = drawCoordinate(area.y, area.height, 400);
    return {x, y, 0};
}

List<int32_t> CardUtil::FindAllBlockedElements(TableElement& element, const List<TableElement*, 16>& others) {
    List<int32_t> covered;
    for (auto* other : others) {
        bool isOtherCard = other != &element && other->Type() == TableElementType::Card;
        if (isOtherCard && element.GetRotatedRect().Intersects(other->GetRotatedRect()))
            covered.push_back(other->Id);
    }
    return covered;
}

// Returns whether the card meets one of the conditions, for example "any red card". Cards without rank and colour meet none.
bool CardUtil::IsMatchingAny(Card& card, const CardFiltersList& conditions) {
    auto* filterable = card.AsFilterable();
    if (!filterable)
        return false;

    for (auto& condition : conditions.CardFilters)
        if (filterable->IsMatching(condition))
            return true;
    return false;
}

bool CardUtil::IsWildcardOrMatching(Card& card, const CardFiltersList& conditions) {
    return card.CardType() == CardType::Wildcard || IsMatchingAny(card, conditions);
}

// Puts new cards onto the table during play, over everything that lies there. `owner` is the move that does so; its undo removes them with
// RemoveSpawnedCards().
List<SpawnedCard> CardUtil::SpawnCards(SolitaireEngine& engine, BaseUserAction* owner, const List<CardSettingsInfo*>& records) {
    List<SpawnedCard> spawned;
    int index = engine.TableController.MaxSiblingIndexInTable() + 1;
    for (auto* record : records) {
        auto& card = engine.CreateCard(*record);
        card.CardIndex = index++;

        auto covered = FindAllBlockedElements(card, engine.TableController.GetTableElements());
        engine.TableController.AddElement(card);
        engine.ReturnElementToTable(card, covered);  // makes the new card cover these elements

        auto* cardWithRank = card.AsRanked();
        if (cardWithRank && record->RiggedCard)
            cardWithRank->SetRank(*record->RiggedCard);
        card.Marked = true;  // so that no other move takes the card before this move has ended
        spawned.push_back({std::move(covered), &card, record->position, record->rotation});

        TableController::Initialize(card);  // may use random numbers, so keep the order of the cards: saved seeds depend on it
        if (owner)
            engine.OnCardSpawned(card, *owner);
    }
    return spawned;
}

void CardUtil::RemoveSpawnedCards(SolitaireEngine& engine, BaseUndoAction& undo, const List<SpawnedCard>& spawned) {
    // Collect the listeners first. A belt leaves the table when its last card is removed, but must still be told, so that it
    // removes the card from its list.
    auto listeners = engine.TableController.GetTableElements();
    for (auto& card : spawned) {
        engine.RemoveElementFromTable(*card.Card);
        engine.OnCardDeSpawned(*card.Card, undo, listeners);
    }
}
