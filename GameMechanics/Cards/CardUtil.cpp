#include "GameMechanics/Cards/CardUtil.h"

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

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

List<int32_t> CardUtil::FindAllBlockedElements(TableElement& element, const List<TableElement*, 16>& others) {
    List<int32_t> covered;
    for (auto* other : others)
        if (other != &element && other->Type() == TableElementType::Card && element.GetRotatedRect().Intersects(other->GetRotatedRect()))
            covered.push_back(other->Id);
    return covered;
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
        card.Marked = true;  // until the move that spawned it has ended
        spawned.push_back({std::move(covered), &card, record->position, record->rotation});
        card.OnInitialized();
        if (owner)
            engine.OnCardSpawned(card, *owner);
    }
    return spawned;
}
