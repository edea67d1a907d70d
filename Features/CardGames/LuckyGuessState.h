#pragma once

#include "Features/CardGames/CardGameState.h"

enum class LuckyGuessTake : int32_t { Higher, Lower };

struct LuckyGuessSettings : CardGameSettings {
    std::optional<ShopOffer> luckyOffer;
    RECORD(LuckyGuessSettings, unlockLevel, startPoints, previewLevel, milestones, luckyOffer)

    std::optional<ShopOffer>& Offer() { return luckyOffer; }
};

// The server's word.
struct LuckyGuessEventMsg {
    int64_t id = 0, endTimestamp = 0;
    LuckyGuessSettings settings;
    RECORD(LuckyGuessEventMsg, id, endTimestamp, settings)
};

struct LuckyGuessState : CardGameState {
    CardRankInfo TopCard;  // lies open: the next one is compared with it
    RankDeck Deck;         // taken from the front
    std::optional<CardRankInfo> PrevTopCard;
    RECORD(LuckyGuessState, Id, EndTimestamp, TopCard, Deck, MilestonePoints, MilestoneIndex, PrevTopCard, TotalPoints, TotalSimulations,
           BoughtOffer)

    std::optional<LuckyGuessSettings> settings;  // not saved

    void Begin();
    // Opens the next card of another rank; those of the same rank stay in the deck. Whether the guess was right.
    bool Simulate(LuckyGuessTake take);
};
