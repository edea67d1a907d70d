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

// Collects what lies on the board besides its cards, which AreaTableElement has collected. Also numbers the boards of the level, because
// each has its own range in the drawing order (CardIndex).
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

    // A shuffle gives the cards new numbers, which begin with GetMinSiblingIndex(). It doesn't change other elements, so already give them
    // higher numbers now. Then they still lie above the cards.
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

// Returns the index of a pair of cards in _overlaps, in whatever order the two are given.
static size_t PairIndex(size_t one, size_t other) {
    size_t higher = std::max(one, other);
    size_t lower = std::min(one, other);
    return higher * (higher - 1) / 2 + lower;
}

bool CuttingBoard::Overlap(int one, int other) const { return _overlaps[PairIndex(static_cast<size_t>(one), static_cast<size_t>(other))]; }

// Finds out which cards on the board overlap, and stores the results for Overlap(). Only checks cards that are new or have moved since the
// last call.
void CuttingBoard::UpdateOverlaps() {
    auto& cards = MyCards();
    size_t pairCount = cards.size() * (cards.size() - 1) / 2;
    _checkedCards.resize(cards.size());
    _overlaps.resize(pairCount);

    for (size_t i = 0; i < cards.size(); ++i) {
        auto& card = *cards[i];
        CheckedCard current{&card, card.GetPosition(), card.GetSettings().rotation};
        if (_checkedCards[i] == current)
            continue;
        _checkedCards[i] = current;

        for (size_t other = 0; other < cards.size(); ++other)
            if (other != i)
                _overlaps[PairIndex(i, other)] = card.GetRotatedRect().Intersects(cards[other]->GetRotatedRect());
    }
}
