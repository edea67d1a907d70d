#include "GameMechanics/Controllers/TableController.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Deal/SeedSort.h"
#include "Utility/Log.h"

#include <algorithm>
#include <stdexcept>

// Adds a card or another element to the table. The engine calls it for the events that its class handles (hooks).
void TableController::AddElement(TableElement& element) {
    auto place = std::lower_bound(_byId.begin(), _byId.end(), element.Id, [](const Entry& entry, int32_t id) { return entry.id < id; });
    bool isIdUsed = place != _byId.end() && place->id == element.Id;
    if (isIdUsed)
        throw std::logic_error(Compose("there is an element ", element.Id, " already"));

    _byId.insert(place, {element.Id, &element});
    _elements.push_back(&element);
    element.SetInTable(true);
    AddHooks(element.OwnHooks());
}

TableElement* TableController::FindElement(int32_t id) const {
    auto place = std::lower_bound(_byId.begin(), _byId.end(), id, [](const Entry& entry, int32_t wanted) { return entry.id < wanted; });
    return place != _byId.end() && place->id == id ? place->element : nullptr;
}

TableElement& TableController::GetElement(int32_t id) const {
    if (auto* element = FindElement(id))
        return *element;
    throw std::out_of_range(Compose("there is no element ", id));
}

Card* TableController::FindCard(int32_t id) const {
    auto* element = FindElement(id);
    return element ? element->AsCard() : nullptr;
}

void TableController::PauseViewUpdates(const List<int32_t>& ids) const {
    for (int32_t id : ids)
        GetElement(id).IgnoreViewUpdates = true;
}

void TableController::ResumeViewUpdates(const List<int32_t>& ids) const {
    for (int32_t id : ids)
        if (auto* element = FindElement(id))
            element->IgnoreViewUpdates = false;
}

List<TableElement*, 16> TableController::GetTableElements() const {
    List<TableElement*, 16> inPlay;
    for (auto* element : _elements)
        if (element->IsInPlay())
            inPlay.push_back(element);
    return inPlay;
}

List<Card*, 16> TableController::GetTableCards() const {
    List<Card*, 16> inPlay;
    for (auto* element : _elements) {
        auto* card = element->AsCard();
        if (card && card->IsInPlay())
            inPlay.push_back(card);
    }
    return inPlay;
}

bool TableController::HasAnyElementLeftOnBoard() const {
    return std::any_of(_elements.begin(), _elements.end(), [](TableElement* element) { return element->IsInPlay(); });
}

bool TableController::HasAnyCardLeftOnBoard() const {
    // Ask only cards. Some other elements are in the table as long as this function returns true, so asking them would
    // be an endless recursion.
    return std::any_of(_elements.begin(), _elements.end(), [](TableElement* element) {
        auto* card = element->AsCard();
        return card && card->IsInPlay() && card->IsRequiredForWin();
    });
}

int TableController::MaxSiblingIndexInTable() const {
    int highest = INT32_MIN;
    for (auto* element : _elements)
        highest = std::max(highest, element->CardIndex);
    return highest;
}

void TableController::OnTableInitialized() {
    auto sorted = _elements;
    SeedSort(sorted, [](TableElement* a, TableElement* b) { return a->InitializationOrder() - b->InitializationOrder(); });
    for (auto* element : sorted)
        Initialize(*element);
}

// Keep this order: a card uses its random numbers after its effects, and saved seeds must reproduce the same deal.
void TableController::Initialize(TableElement& element) {
    if (auto* card = element.AsCard())
        for (auto* effect : List(card->GetEffects()))
            effect->OnInitialized();
    element.OnInitialized();
}

void TableController::RemoveElementsSince(size_t count) {
    for (size_t i = count; i < _elements.size(); ++i)
        std::erase_if(_byId, [&](const Entry& entry) { return entry.element == _elements[i]; });
    _elements.resize(std::min(count, _elements.size()));
}
