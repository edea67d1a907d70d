#pragma once

#include "GameMechanics/Cards/Card.h"

// A card with a rank and a suit. It can be played onto cards of neighbouring ranks.
class CardWithRank : public Card, public IFilterable {
public:
    CardWithRank(SolitaireEngine& engine, CardSettingsInfo& settings);

    CardRankInfo RankInfo = CardRankInfo::None();

    CardWithRank* AsRanked() final { return this; }
    IFilterable* AsFilterable() final { return this; }

    virtual void SetRank(CardRankInfo rank) { RankInfo = rank; }
    virtual FullCardRankInfo GetFullCardRankInfo() const { return {RankInfo}; }
    bool IsMatching(const CardFilter& filter) const override { return filter.IsMatching(RankInfo); }
    std::optional<CardColor> GetCardColor() const override { return CardUtil::GetColor(RankInfo.CardSuit); }

protected:
    std::string DescribeKind() const override;
    bool CanPlayOnOtherCardImplementation(Card& baseCard, bool checkOverrideEffects) override;
    // An additional condition for two cards of neighbouring ranks. Both cards are asked, and both must agree.
    virtual bool AreRanksCompatible(CardRankInfo own, CardRankInfo others, const CardWithRank& other) const { return true; }

private:
    bool CanPlayOnRanks(const CardWithRank& other) const;
};
