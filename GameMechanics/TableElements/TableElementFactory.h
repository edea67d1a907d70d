#pragma once

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/TableElement.h"
#include "Utility/RecordTypes.h"

// Creates the table element for an entry of a level file. Each element registers itself in its .cpp, together with its settings:
//
//     TABLE_ELEMENT(Dough, Dough, DoughSettings)
class TableElementFactory {
public:
    struct Kind {
        TableElement* (*make)(TableElementSettings& settings, SolitaireEngine& engine);
        RecordKind record;
    };

    static TableElement* CreateTableElement(TableElementSettings& settings, SolitaireEngine& engine);  // null for an unknown type
    static const Kind* Find(TableElementType type);
    static bool HasKind(TableElementType type) { return Find(type); }

    template <class T, class Settings>
    static bool Add(TableElementType type) {
        return Add(type, {[](TableElementSettings& settings, SolitaireEngine& engine) -> TableElement* {
                              return &engine.Make<T>(engine, static_cast<Settings&>(settings));
                          },
                          RecordKind::Of<Settings>(static_cast<int64_t>(type))});
    }
    static bool Add(TableElementType type, Kind kind);
};

#define TABLE_ELEMENT(type, Class, Settings) \
    static const bool is##Class##Known = TableElementFactory::Add<Class, Settings>(TableElementType::type);
