#include "GameMechanics/Mechanics/MagicArea/MagicArea.h"

#include "GameMechanics/Mechanics/Domino/DominoCard.h"
#include "GameMechanics/Mechanics/MagicArea/MagicAreaAction.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Log.h"

#include <algorithm>

TABLE_ELEMENT(MagicArea, MagicArea, MagicAreaSettings)

std::string MagicAreaSettings::Validate(const LevelSettingsInput& level) const {
    if (counter <= 0)
        return "You need to set shuffle counter greater than 0!";
    if (Size.x <= 0 || Size.y <= 0)
        return "Magic Area board size is not valid!";
    if (AreaTableElement::LiesTooHigh(*this, level))
        return "Sibling Index of Magic Area is too high. Please move it before all other elements";
    return TableElementSettings::Validate(level);
}

MagicArea::MagicArea(SolitaireEngine& engine, MagicAreaSettings& settings)
    : AreaTableElement(engine, settings, settings.counter),
      SettingsInfo(settings) {}

std::string MagicArea::Describe() const { return Compose(AreaTableElement::Describe(), " index ", CurrentIndex); }

bool MagicArea::Accepts(Card& card) const { return card.AsRanked(); }

// Shuffles the deck from which cards on this MagicArea will get new ranks during play. The order is the same in every game of the level,
// but each MagicArea of a level has a different one.
void MagicArea::OnInitialized() {
    AreaTableElement::OnInitialized();

    auto& elements = Controller.TableController.AllTableElements();
    auto areas =
        std::count_if(elements.begin(), elements.end(), [](auto* element) { return element->Type() == TableElementType::MagicArea; });
    int32_t seed = areas > 1 ? Id : 0;  // keep 0 if there is only one, because saved seeds depend on its ranks
    CardRandomnessProvider random(seed);
    SuitHelper::AppendFullDeck(_myRanks);
    random.Shuffle(_myRanks);
}

StepAction& MagicArea::CreateAction() { return Controller.Make<MagicAreaAction>(*this); }

CardRankInfo MagicArea::NextRank() {
    CurrentIndex = (CurrentIndex + 1) % static_cast<int>(_myRanks.size());
    return _myRanks[static_cast<size_t>(CurrentIndex)];
}

// Gives the card the next rank of the mat's deck. A domino has two ranks, which must differ.
void MagicArea::AssignNewRank(CardWithRank& card) {
    card.SetRank(NextRank());
    if (card.CardType() != CardType::Domino)
        return;

    auto& otherRank = static_cast<DominoCard&>(card).OtherRank;
    do {
        otherRank = NextRank();
    } while (otherRank.Rank == card.RankInfo.Rank);
}
