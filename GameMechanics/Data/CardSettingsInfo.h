#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Data/TableElementSettings.h"

ENUM(CardType, int32_t, Regular = 1, Joker, ExtraCards, Wildcard, PairCard, Random, TrashCan, TransformJoker, Broom, CardCollector,
     PropellerCard, FanCard, DoubleCard, DoubleJoker, Domino, StrictlyColor, BalloonPowerUp, MagnetPowerUp, PerfectFitPowerUp,
     ZeppelinPowerUp, ZeppelinCard, SuitlessCard)

// What of its rigged card the deal keeps.
ENUM(RiggedType, int32_t, RankAndSuit, OnlySuit, OnlyRank, OnlyColor, RankConnected, WastePlayable)

// What the rank that a stock card gets when it is drawn has to do with the table.
ENUM(DeckRiggedType, int32_t, None, ForceMatch, ForceNoMatch)

ENUM(CardSource, int32_t, None, Deck)

ENUM(PairCardType, int32_t, WaterPot = 1, Cactus)

// Where a dealer's cards may land: the centre of an area and its size.
struct SpawnRect {
    float x = 0, y = 0, width = 0, height = 0;
    RECORD(SpawnRect, x, y, width, height)
};

struct CardDealerOptions {
    std::vector<Held<TableElementSettings>> cards;  // cards all of them
    std::vector<SpawnRect> spawnRects;
    RECORD(CardDealerOptions, cards, spawnRects)

    bool HasCards() const { return !cards.empty(); }
    std::string Validate(const LevelSettingsInput& level) const;
};

// What a collector wants to be fed with, and what it releases then.
struct CardCollectorSettings {
    CardType spawnCardType = CardType::Regular;
    std::optional<CardFilter> jokerSettings;
    int32_t spawnAmount = 1;
    bool isRandomColor = false;  // the condition is drawn at the start of the level
    std::optional<CardFilter> hitCondition;
    RandomCardFilterType randomCardFilterType = RandomCardFilterType::RandomColor;
    int32_t hitCount = 3;
    RECORD(CardCollectorSettings, spawnCardType, jokerSettings, spawnAmount, isRandomColor, hitCondition, randomCardFilterType, hitCount)
};

// A card in a level file, and of every card that is made during play.
struct CardSettingsInfo final : TableElementSettings {
    std::string CardName;
    ::CardType CardType = ::CardType::Regular;
    bool isRigged = false;
    bool isRiggedOnParent = false;
    ::RiggedType RiggedType = ::RiggedType::RankAndSuit;
    CardColor riggedColor = CardColor::Black;
    int32_t RankConnectedPairId = 0;
    std::optional<CardRankInfo> RiggedCard;
    ::DeckRiggedType DeckRiggedType = ::DeckRiggedType::None;
    std::optional<CardFilter> JokerFilter;
    bool isRandom = false;  // a joker's filter is drawn at the start of the level
    RandomCardFilterType RandomType = RandomCardFilterType::RandomColor;
    ::PairCardType PairCardType = ::PairCardType::Cactus;
    int32_t Parameter = 0;  // extra cards: how many; cactus: its level
    ::CardType ExtraCardType = ::CardType::Regular;
    std::vector<CardEffectSettings> EffectsList;
    std::vector<CardSettingsInfo> RandomCardOptions;
    std::optional<::CardDealerOptions> CardDealerOptions;
    std::optional<::CardCollectorSettings> CardCollectorSettings;
    std::string SpecialCardBack;
    ::CardSource CardSource = ::CardSource::None;
    bool forceDeckMatch = false;
    RECORD_OF_BASE(CardSettingsInfo, TableElementSettings, CardName, CardType, isRigged, isRiggedOnParent, RiggedType, riggedColor,
                   RankConnectedPairId, RiggedCard, DeckRiggedType, JokerFilter, isRandom, RandomType, PairCardType, Parameter,
                   ExtraCardType, EffectsList, RandomCardOptions, CardDealerOptions, CardCollectorSettings, SpecialCardBack, CardSource,
                   forceDeckMatch)

    static CardSettingsInfo CreateDefaultSettings(::CardType type);
    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<CardSettingsInfo>(*this); }
    std::string Validate(const LevelSettingsInput& level) const override;
    Vector2 GetSize() const override;
    void LayOver(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) override { CoverWhatItOverlaps(cards, cardsBelow); }

    bool ContainsEffect(CardEffectType type) const;
    CardFilter GetJokerFilter() const;  // always with a suit that there is
    // What changes or hides a rank goes onto these.
    bool IsWithRank() const {
        return CardType == ::CardType::Regular || CardType == ::CardType::DoubleCard || CardType == ::CardType::SuitlessCard;
    }
    // Whether the deal may fix this card's rank.
    bool CanBeRigged() const {
        return CardType == ::CardType::Regular || CardType == ::CardType::StrictlyColor || CardType == ::CardType::SuitlessCard;
    }
    // Takes the place and the cover of another card.
    static void CopyFrom(const CardSettingsInfo& from, CardSettingsInfo& to);
};
