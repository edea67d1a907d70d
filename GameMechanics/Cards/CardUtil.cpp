#include "GameMechanics/Cards/CardUtil.h"

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

#include <algorithm>

List<CardRankPairs, 13> CardUtil::GetPossiblePairs(int rank) {
    constexpr int Ace = 1, King = 13;
    int lowest = std::max(Ace, rank - King);
    int highest = std::min(King, rank - Ace);

    List<CardRankPairs, 13> pairs;
    for (int first = lowest; first <= highest; ++first)
        pairs.push_back({first, rank - first});
    if (pairs.empty())
        pairs = {{Ace, King}, {King, Ace}};
    return pairs;
}

int CardUtil::GetNumberOfOnlyBlockingElements(SolitaireEngine& engine, const TableElement& element) {
    int count = 0;
    for (auto* other : engine.TableController.AllTableElements()) {
        auto& blockedBy = other->GetSettings().BlockedBy;
        bool isOnlyCover = blockedBy.size() == 1 && blockedBy.front() == element.Id;
        if (other->IsInPlay() && isOnlyCover)
            ++count;
    }
    return count;
}

namespace {
// Returns how many layers of elements lie under the element. Doesn't count the layers under elements that were visited already.
int CountLayersBelow(SolitaireEngine& engine, const TableElement& element, std::vector<int32_t>& visited) {
    int layers = 0;
    for (auto* other : engine.TableController.AllTableElements()) {
        bool isDirectlyBelow = other->IsInPlay() && other->GetSettings().BlockedBy.Contains(element.Id);
        if (!isDirectlyBelow)
            continue;

        layers = std::max(layers, 1);
        bool wasVisited = std::find(visited.begin(), visited.end(), other->Id) != visited.end();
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

int CardUtil::CalculateStreakPotentialPropellerWeight(const List<Card*, 16>& openCards, Card* pileCard, Card& targetCard) {
    int weight = 0;
    if (pileCard && targetCard.CanPlayOnOtherCard(*pileCard, true))
        weight -= 100;

    for (auto* card : openCards) {
        if (card->Id == targetCard.Id)
            continue;
        // Once without and once with the effects that replace what a tap on the card does.
        if (targetCard.CanPlayOnOtherCard(*card, false) && targetCard.CanPlayOnOtherCard(*card, true))
            weight -= 10;
    }
    return weight;
}

Vector3 CardUtil::GetRandomPlace(CardRandomnessProvider& random, const SpawnRect& area) {
    // Returns a random number between the edges of the area. A card beyond the border would be off the table.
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

List<SpawnedCard> CardUtil::SpawnCards(SolitaireEngine& engine, BaseUserAction* owner, const List<CardSettingsInfo*>& records) {
    List<SpawnedCard> spawned;
    int index = engine.TableController.MaxSiblingIndexInTable() + 1;
    for (auto* record : records) {
        auto& card = engine.CreateCard(*record);
        card.CardIndex = index++;

        auto covered = FindAllBlockedElements(card, engine.TableController.GetTableElements());
        engine.TableController.AddElement(card);
        engine.ReturnElementToTable(card, covered);

        auto* cardWithRank = card.AsRanked();
        if (cardWithRank && record->RiggedCard)
            cardWithRank->SetRank(*record->RiggedCard);
        card.Marked = true;  // so that no other move takes the card before this move has ended
        spawned.push_back({std::move(covered), &card, record->position, record->rotation});

        TableController::Initialize(card);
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
