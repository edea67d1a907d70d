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

bool CardWithRank::CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) {
    auto* ranked = baseCard.AsRanked();
    if (!ranked)
        return baseCard.CanPlayOnOtherCard(*this, checkOverrideEffects);  // the card without a rank decides
    return ranked->RankInfo && !baseCard.HasBlockingEffects() && CanPlayOnRanks(*ranked);
}

bool CardWithRank::CanPlayOnRanks(const CardWithRank& other) const {
    auto own = GetFullCardRankInfo(), others = other.GetFullCardRankInfo();
    auto fits = [&](CardRankInfo a, CardRankInfo b) {
        return a && b && a.IsSuccessive(b) && AreRanksCompatible(a, b, other) && other.AreRanksCompatible(a, b, *this);
    };
    return fits(own.Main, others.Main) || fits(own.Main, others.Secondary) || fits(own.Secondary, others.Main) ||
           fits(own.Secondary, others.Secondary);
}
