#include "GameMechanics/Mechanics/DoubleCard/DoubleCard.h"

#include "GameMechanics/Cards/CardFactory.h"

CARD_TYPE(DoubleCard, DoubleCard)

DoubleCard::DoubleCard(SolitaireEngine& engine, CardSettingsInfo& settings) : CardWithRank(engine, settings) { SetRank(RankInfo); }

void DoubleCard::SetRank(CardRankInfo rank) {
    RankInfo = rank;
    OtherRank = rank ? SuitHelper::PrevCard(rank) : CardRankInfo::None();
}

bool DoubleCard::IsMatching(const CardFilter& filter) const {
    return CardWithRank::IsMatching(filter) || (OtherRank && filter.IsMatching(OtherRank));
}
