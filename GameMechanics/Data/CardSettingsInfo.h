#pragma once

#include "GameMechanics/Data/CardEffectSettings.h"
#include "GameMechanics/Data/TableElementSettings.h"

// Level files contain the numbers: never change one.
ENUM(CardType, int32_t, Regular = 1, Joker = 2, ExtraCards = 3, Wildcard = 4, PairCard = 5, Random = 6, TrashCan = 7, TransformJoker = 8,
     Broom = 9, CardCollector = 10, PropellerCard = 11, FanCard = 12, DoubleCard = 13, DoubleJoker = 14, Domino = 15, StrictlyColor = 16,
     BalloonPowerUp = 17, MagnetPowerUp = 18, PerfectFitPowerUp = 19, ZeppelinPowerUp = 20, ZeppelinCard = 21, SuitlessCard = 22)

// What the level file says about the rank of a rigged card: a rank and a suit, only one of them, only a colour, the same rank as connected
// cards (RankConnected), or any that fits the first card of the waste pile (WastePlayable). Level files contain the numbers: never
// change one.
ENUM(RiggedType, int32_t, RankAndSuit = 0, OnlySuit = 1, OnlyRank = 2, OnlyColor = 3, RankConnected = 4, WastePlayable = 5)

// Whether a card of the stock gets a rank that matches the table when it is drawn. Level files contain the numbers: never change one.
ENUM(DeckRiggedType, int32_t, None = 0, ForceMatch = 1, ForceNoMatch = 2)

// Level files contain the numbers: never change one.
ENUM(CardSource, int32_t, None = 0, Deck = 1)

// Level files contain the numbers: never change one.
ENUM(PairCardType, int32_t, WaterPot = 1, Cactus = 2)

// An area in which dealt cards may land: its centre and its size.
struct SpawnRect {
    float x = 0, y = 0, width = 0, height = 0;
    RECORD(SpawnRect, x, y, width, height)
};

struct CardDealerOptions {
    std::vector<ClonePtr<TableElementSettings>> cards;  // all of them must be cards
    std::vector<SpawnRect> spawnRects;
    RECORD(CardDealerOptions, cards, spawnRects)

    bool HasCards() const { return !cards.empty(); }
    std::string Validate(const LevelSettingsInput& level) const;
};

// Which cards a CardCollector takes from the waste pile, and which cards it releases afterwards.
struct CardCollectorSettings {
    CardType spawnCardType = CardType::Regular;
    std::optional<CardFilter> jokerSettings;
    int32_t spawnAmount = 1;
    bool isRandomColor = false;  // hitCondition is chosen at random when the level starts
    std::optional<CardFilter> hitCondition;
    RandomCardFilterType randomCardFilterType = RandomCardFilterType::RandomColor;
    int32_t hitCount = 3;
    RECORD(CardCollectorSettings, spawnCardType, jokerSettings, spawnAmount, isRandomColor, hitCondition, randomCardFilterType, hitCount)
};

// The settings of a card, as they stand in a level file. Cards that are created during play have them, too.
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
    bool isRandom = false;  // a joker: its filter is chosen at random when the level starts
    RandomCardFilterType RandomType = RandomCardFilterType::RandomColor;
    ::PairCardType PairCardType = ::PairCardType::Cactus;
    int32_t Parameter = 0;  // for ExtraCards: the number of cards; for a PairCard: the level of a cactus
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
    void AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) override { CoverWhatItOverlaps(cards, cardsBelow); }

    bool ContainsEffect(CardEffectType type) const;
    CardFilter GetJokerFilter() const;  // replaces a suit that doesn't exist
    // Returns whether effects that change or hide a rank can lie on this card.
    bool IsWithRank() const {
        return CardType == ::CardType::Regular || CardType == ::CardType::DoubleCard || CardType == ::CardType::SuitlessCard;
    }
    // Returns whether the level file can determine the rank of this card.
    bool CanBeRigged() const {
        return CardType == ::CardType::Regular || CardType == ::CardType::StrictlyColor || CardType == ::CardType::SuitlessCard;
    }
    // Copies position, rotation and BlockedBy.
    static void CopyFrom(const CardSettingsInfo& from, CardSettingsInfo& to);
};
