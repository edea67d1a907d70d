#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoard.h"

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoardAction.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Log.h"

TABLE_ELEMENT(CuttingBoard, CuttingBoard, CuttingBoardSettings)

std::string CuttingBoardSettings::Validate(const LevelSettingsInput& level) const {
    if (ShuffleCounter <= 0)
        return "You need to set shuffle counter greater than 0!";
    if (Size.x <= 0 || Size.y <= 0)
        return "Cutting board size is not valid!";
    if (AreaTableElement::LiesTooHigh(*this, level))
        return "Sibling Index of Cutting board is too high. Please move it before all other elements";
    return TableElementSettings::Validate(level);
}

CuttingBoard::CuttingBoard(SolitaireEngine& engine, CuttingBoardSettings& settings)
    : AreaTableElement(engine, settings, settings.ShuffleCounter),
      SettingsInfo(settings),
      RandomnessProvider(0) {}

std::string CuttingBoard::Describe() const { return Compose(AreaTableElement::Describe(), " chance ", RandomnessProvider.Seed()); }

void CuttingBoard::OnInitialized() {
    AreaTableElement::OnInitialized();

    int boards = 0;
    for (auto* element : Controller.TableController.AllTableElements()) {
        if (element->Type() == TableElementType::CuttingBoard) {
            ++boards;
            if (element == this)
                _boardIndex = boards;
        } else if (!element->AsCard() && RectContainsElement(*element)) {
            NonCardElements.push_back(element);
        }
    }

    for (auto* element : NonCardElements)
        element->CardIndex += GetMinSiblingIndex() + 1 + static_cast<int>(MyCards().size());
}

StepAction& CuttingBoard::CreateAction() { return Controller.Make<CuttingBoardAction>(*this); }

// Puts a new card above the others, unless it replaces another card: then it already has the CardIndex of that card.
void CuttingBoard::OnCardSpawned(Card& card, BaseUserAction& owner) {
    size_t cardsBefore = MyCards().size();
    AreaTableElement::OnCardSpawned(card, owner);
    bool wasAdded = MyCards().size() > cardsBefore;
    if (wasAdded && !card.Replaces)
        card.CardIndex += GetMinSiblingIndex();
}

static size_t PairIndex(size_t place, size_t other) {
    size_t higher = std::max(place, other);
    size_t lower = std::min(place, other);
    return higher * (higher - 1) / 2 + lower;
}

bool CuttingBoard::Touch(int place, int other) const { return _touches[PairIndex(static_cast<size_t>(place), static_cast<size_t>(other))]; }

// New cards are rare and cards hardly ever move, so most shuffles have nothing to compare.
void CuttingBoard::UpdateTouches() {
    auto& cards = MyCards();
    _comparedCards.resize(cards.size());
    _touches.resize(cards.size() * (cards.size() - 1) / 2);
    for (size_t place = 0; place < cards.size(); ++place) {
        auto& card = *cards[place];
        ComparedCard current{&card, card.GetPosition(), card.GetSettings().rotation};
        if (_comparedCards[place] == current)
            continue;

        _comparedCards[place] = current;
        for (size_t other = 0; other < cards.size(); ++other)
            if (other != place)
                _touches[PairIndex(place, other)] = card.GetRotatedRect().Intersects(cards[other]->GetRotatedRect());
    }
}
