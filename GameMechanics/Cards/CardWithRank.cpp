#include "GameMechanics/Cards/CardWithRank.h"

#include "Utility/Log.h"

CardWithRank::CardWithRank(SolitaireEngine& engine, CardSettingsInfo& settings) : Card(engine, settings) {
    if (settings.isRigged && settings.CanBeRigged() && settings.RiggedCard)
        RankInfo = *settings.RiggedCard;
}

std::string CardWithRank::DescribeKind() const {
    if (!RankInfo)
        return "no rank";

    auto text = Compose(RankInfo.Rank, ' ', NameOf(RankInfo.CardSuit));
    if (auto second = GetFullCardRankInfo().Secondary)
        text += Compose(" and ", second.Rank, ' ', NameOf(second.CardSuit));
    return text;
}

// Returns whether the ranks fit. If the other card has no rank, for example a wildcard, the other card decides.
bool CardWithRank::CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) {
    auto* baseCardWithRank = baseCard.AsRanked();
    if (!baseCardWithRank)
        return baseCard.CanPlayOnOtherCard(*this, checkOverrideEffects);
    return baseCardWithRank->RankInfo && !baseCard.HasBlockingEffects() && CanPlayOnRanks(*baseCardWithRank);
}

// Some cards show two ranks, for example a domino. One pair of neighbouring ranks is enough, if both cards accept it.
bool CardWithRank::CanPlayOnRanks(const CardWithRank& other) const {
    auto areCompatible = [&](CardRankInfo ownRank, CardRankInfo otherRank) {
        return ownRank && otherRank && ownRank.IsSuccessive(otherRank) && AreRanksCompatible(ownRank, otherRank, other) &&
               other.AreRanksCompatible(ownRank, otherRank, *this);
    };
    auto own = GetFullCardRankInfo();
    auto others = other.GetFullCardRankInfo();
    return areCompatible(own.Main, others.Main) || areCompatible(own.Main, others.Secondary) || areCompatible(own.Secondary, others.Main) ||
           areCompatible(own.Secondary, others.Secondary);
}
