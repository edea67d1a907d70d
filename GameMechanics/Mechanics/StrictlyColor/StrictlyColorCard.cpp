/*
 * Decides by colour alone, without comparing rank numbers, whether two ranks are compatible.
 */
#include "GameMechanics/Mechanics/StrictlyColor/StrictlyColorCard.h"

#include "GameMechanics/Cards/CardFactory.h"

CARD_TYPE(StrictlyColor, StrictlyColorCard)

bool StrictlyColorCard::AreRanksCompatible(CardRankInfo own, CardRankInfo others, const CardWithRank& other) const {
    // Hearts fit diamonds but not spades; a suitless card passes whatever its suit.
    return other.CardType() == ::CardType::SuitlessCard || CardUtil::GetColor(own.CardSuit) == CardUtil::GetColor(others.CardSuit);
}
