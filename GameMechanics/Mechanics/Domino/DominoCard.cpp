#include "GameMechanics/Mechanics/Domino/DominoCard.h"

#include "GameMechanics/Cards/CardFactory.h"

CARD_TYPE(Domino, DominoCard)

void DominoCard::OnInitialized() { OtherRank = Controller.StockController.PopRankInfo(RankInfo.Rank); }

bool DominoCard::IsMatching(const CardFilter& filter) const {
    return CardWithRank::IsMatching(filter) || (OtherRank && filter.IsMatching(OtherRank));
}

std::optional<CardColor> DominoCard::GetCardColor() const {
    auto color = CardWithRank::GetCardColor();
    return !OtherRank || CardUtil::GetColor(OtherRank.CardSuit) == color ? color : CardColor::Mixed;
}
