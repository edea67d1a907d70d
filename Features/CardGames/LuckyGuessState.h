#pragma once

#include "Features/CardGames/CardGameState.h"

enum class LuckyGuessTake : int32_t { Higher, Lower };

struct LuckyGuessSettings : CardGameSettings {
    std::optional<ShopOffer> luckyOffer;
    RECORD(LuckyGuessSettings, unlockLevel, startPoints, previewLevel, milestones, luckyOffer)

    std::optional<ShopOffer>& Offer() { return luckyOffer; }
};

// The event as the server sends it.
struct LuckyGuessEventMsg {
    int64_t id = 0, endTimestamp = 0;
    LuckyGuessSettings settings;
    RECORD(LuckyGuessEventMsg, id, endTimestamp, settings)
};

struct LuckyGuessState : CardGameState {
    CardRankInfo TopCard;  // the open card; the player guesses whether the next one is higher or lower
    RankDeck Deck;         // the first card comes next
    std::optional<CardRankInfo> PrevTopCard;
    RECORD(LuckyGuessState, Id, EndTimestamp, TopCard, Deck, MilestonePoints, MilestoneIndex, PrevTopCard, TotalPoints, TotalSimulations,
           BoughtOffer)

    std::optional<LuckyGuessSettings> settings;  // not saved

    void Begin();
    // Turns over the next card. Skips cards with the rank of the open card, which stay in the deck. Returns whether the guess was right.
    bool Simulate(LuckyGuessTake take);
};
