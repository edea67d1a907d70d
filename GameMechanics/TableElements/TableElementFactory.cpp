#include "GameMechanics/TableElements/TableElementFactory.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/KindTable.h"

static constinit KindTable<TableElementType, TableElementFactory::Kind> kinds;

bool TableElementFactory::Add(TableElementType type, Kind kind) { return kinds.Add(type, kind); }
const TableElementFactory::Kind* TableElementFactory::Find(TableElementType type) { return kinds.Find(type); }

TableElement* TableElementFactory::CreateTableElement(TableElementSettings& settings, SolitaireEngine& engine) {
    auto* kind = Find(settings.ElementType);
    return kind ? kind->make(settings, engine) : nullptr;
}

static TableElement* MakeCard(TableElementSettings& settings, SolitaireEngine& engine) {
    return CardFactory::CreateCardByType(static_cast<CardSettingsInfo&>(settings), engine);
}
static const bool areCardsKnown = TableElementFactory::Add(
    TableElementType::Card, {&MakeCard, RecordKind::Of<CardSettingsInfo>(static_cast<int64_t>(TableElementType::Card))});
