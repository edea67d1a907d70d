#include "GameMechanics/TableElements/AreaTableElement.h"

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Log.h"

#include <algorithm>

bool AreaTableElement::LiesTooHigh(const TableElementSettings& settings, const LevelSettingsInput& level) {
    int place = 0, alike = 0, before = 0;
    for (auto& element : level.Board.allTableObjects) {
        alike += element->ElementType == settings.ElementType;
        if (element.get() == &settings)
            place = before;
        ++before;
    }
    return place > alike + 2;
}

std::string AreaTableElement::Describe() const {
    auto text = Compose("counter ", Counter, " cards");
    for (auto* card : MyCards())
        if (card->InTable())
            text += Compose(' ', card->Id);
    return text;
}

bool AreaTableElement::ReportInTable() const {
    return std::any_of(MyCards().begin(), MyCards().end(), [](auto* card) { return card->InTable(); });
}

bool AreaTableElement::RectContainsElement(TableElement& element) { return GetRotatedRect().Contains(element.GetPosition().Flat()); }

float AreaTableElement::GetScrollLevelYPosition() const { return GetPosition().y + GetSettings().Size.y / 2; }

void AreaTableElement::OnInitialized() {
    for (auto* element : Controller.TableController.AllTableElements())
        if (auto* card = element->AsCard(); card && Takes(*card) && RectContainsElement(*card))
            Join(*card);
}

void AreaTableElement::Join(Card& card) {
    if (_places.free.empty())
        return _places.cards.push_back(&card);
    _places.cards[static_cast<size_t>(_places.free.back())] = &card;
    _places.free.pop_back();
}

// Ignores undos: OnUndoAction() restores the whole list when they end.
void AreaTableElement::OnCardSpawned(Card& card, BaseUserAction& owner) {
    if (owner.AsUndoAction() || MyCards().Contains(&card) || !Takes(card) || !RectContainsElement(card))
        return;
    _before.Remember(owner, _places);
    Join(card);
}

void AreaTableElement::FreePlace(Card& card, BaseUserAction& owner) {
    int place = MyCards().IndexOf(&card);
    if (place < 0 || _places.free.Contains(place) || owner.AsUndoAction())
        return;
    _before.Remember(owner, _places);
    _places.free.push_back(place);
}

void AreaTableElement::OnUndoAction(BaseUndoAction& undo) {
    CountingElement::OnUndoAction(undo);
    while (_before.TakeBack(undo, _places))
        continue;
}
