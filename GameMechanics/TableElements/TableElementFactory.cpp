#include "GameMechanics/TableElements/TableElementFactory.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/Dough.h"

#include <algorithm>

namespace {
template <class Element, class Settings>
TableElement* Make(TableElementSettings& settings, SolitaireEngine& engine) {
    return &engine.Make<Element>(engine, static_cast<Settings&>(settings));
}

// A new element is one line here, and one for its record in TableElementSettings::Kinds.
struct ElementKind {
    TableElementType type;
    TableElement* (*make)(TableElementSettings& settings, SolitaireEngine& engine);
};
constexpr ElementKind elements[] = {
    {TableElementType::Card,
     [](TableElementSettings& settings, SolitaireEngine& engine) -> TableElement* {
         return CardFactory::CreateCardByType(static_cast<CardSettingsInfo&>(settings), engine);
     }},
    {TableElementType::Dough, &Make<Dough, DoughSettings>},
};
}  // namespace

bool TableElementFactory::HasKind(TableElementType type) {
    return std::any_of(std::begin(elements), std::end(elements), [&](auto& element) { return element.type == type; });
}

TableElement* TableElementFactory::CreateTableElement(TableElementSettings& settings, SolitaireEngine& engine) {
    for (auto& element : elements)
        if (element.type == settings.ElementType)
            return element.make(settings, engine);
    return nullptr;
}
