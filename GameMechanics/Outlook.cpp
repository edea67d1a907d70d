#include "GameMechanics/Outlook.h"

#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

bool Outlook::CanGoOn(const SolitaireEngine& engine) {
    auto& elements = engine.TableController.AllTableElements();
    return std::any_of(elements.begin(), elements.end(), [](auto* element) {
        return element->IsInPlay() && ((element->AsCard() && element->IsOpen()) || dynamic_cast<const IOpensCards*>(element));
    });
}

bool Outlook::IsDeadEnd(const SolitaireEngine& engine) { return !CanGoOn(engine) && engine.TableController.HasAnyElementLeftOnBoard(); }
