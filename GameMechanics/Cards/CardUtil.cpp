#include "GameMechanics/Cards/CardUtil.h"

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

#include <algorithm>

List<CardRankPairs, 13> CardUtil::GetPossiblePairs(int rank) {
    List<CardRankPairs, 13> pairs;
    for (int first = std::max(1, rank - 13); first <= std::min(13, rank - 1); ++first)
        pairs.push_back({first, rank - first});
    if (pairs.empty())
        pairs = {{1, 13}, {13, 1}};
    return pairs;
}

int CardUtil::GetNumberOfOnlyBlockingElements(SolitaireEngine& engine, const TableElement& element) {
    int count = 0;
    for (auto* other : engine.TableController.AllTableElements()) {
        auto& blockedBy = other->GetSettings().BlockedBy;
        count += other->IsInPlay() && blockedBy.size() == 1 && blockedBy.front() == element.Id;
    }
    return count;
}

namespace {
int DepthBelow(SolitaireEngine& engine, const TableElement& element, std::vector<int32_t>& visited) {
    int depth = -1;
    for (auto* other : engine.TableController.AllTableElements()) {
        if (!other->IsInPlay() || !other->GetSettings().BlockedBy.Contains(element.Id))
            continue;
        depth = std::max(depth, 0);
        if (std::find(visited.begin(), visited.end(), other->Id) != visited.end())
            continue;
        visited.push_back(other->Id);
        depth = std::max(depth, DepthBelow(engine, *other, visited));
    }
    return depth + 1;
}
}  // namespace

int CardUtil::GetBlockedDepth(SolitaireEngine& engine, const TableElement& element) {
    std::vector<int32_t> visited;
    return DepthBelow(engine, element, visited);
}

namespace {
void AddBlocked(const TableElementSettings& element, const List<const TableElementSettings*>& others,
                List<const TableElementSettings*>& found) {
    for (auto* other : others)
        if (other != &element && !found.Contains(other) && other->BlockedBy.Contains(element.Id)) {
            found.push_back(other);
            AddBlocked(*other, others, found);
        }
}
}  // namespace

List<const TableElementSettings*> CardUtil::FindAllBlockedElements(const TableElementSettings& element,
                                                                   const List<const TableElementSettings*>& others) {
    List<const TableElementSettings*> found;
    AddBlocked(element, others, found);
    return found;
}

int CardUtil::CalculateStreakPotentialPropellerWeight(const List<Card*, 16>& openCards, Card* pileCard, Card& targetCard) {
    int weight = pileCard && targetCard.CanPlayOnOtherCard(*pileCard, true) ? -100 : 0;
    for (auto* card : openCards)
        if (card->Id != targetCard.Id && targetCard.CanPlayOnOtherCard(*card, false) && targetCard.CanPlayOnOtherCard(*card, true))
            weight -= 10;
    return weight;
}

Vector3 CardUtil::GetRandomPlace(CardRandomnessProvider& random, const SpawnRect& area) {
    auto draw = [&](float middle, float size, float border) {
        int low = static_cast<int>(std::clamp(middle - size * 0.5f, -border, 1e6f));
        int high = static_cast<int>(std::clamp(middle + size * 0.5f, -1e6f, border));
        return static_cast<float>(random.RangeOrMin(low, high));
    };
    float x = draw(area.x, area.width, 450);
    return {x, draw(area.y, area.height, 400), 0};
}

List<int32_t> CardUtil::FindAllBlockedElements(TableElement& element, const List<TableElement*, 16>& others) {
    List<int32_t> covered;
    for (auto* other : others)
        if (other != &element && other->Type() == TableElementType::Card && element.GetRotatedRect().Intersects(other->GetRotatedRect()))
            covered.push_back(other->Id);
    return covered;
}

bool CardUtil::IsMatchingAny(Card& card, const CardFiltersList& conditions) {
    auto* filterable = card.AsFilterable();
    return filterable && std::any_of(conditions.CardFilters.begin(), conditions.CardFilters.end(),
                                     [&](auto& condition) { return filterable->IsMatching(condition); });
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
        if (auto* ranked = card.AsRanked(); ranked && record->RiggedCard)
            ranked->SetRank(*record->RiggedCard);
        card.Marked = true;  // so that no other move takes the card before this move has ended
        spawned.push_back({std::move(covered), &card, record->position, record->rotation});
        TableController::Initialize(card);
        if (owner)
            engine.OnCardSpawned(card, *owner);
    }
    return spawned;
}

void CardUtil::TakeBackCards(SolitaireEngine& engine, BaseUndoAction& undo, const List<SpawnedCard>& spawned) {
    // Collect the listeners first. A belt leaves the table when its last card is removed, but must still be told, so that it
    // removes the card from its list.
    auto told = engine.TableController.GetTableElements();
    for (auto& card : spawned) {
        engine.RemoveElementFromTable(*card.Card);
        engine.OnCardDeSpawned(*card.Card, undo, told);
    }
}
