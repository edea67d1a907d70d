#pragma once

#include "Features/CardGames/CardGameState.h"

struct BlackJackPoint {
    int32_t Sum = 0, Points = 0;  // what the cards are worth that add up to this
    RECORD(BlackJackPoint, Sum, Points)
};

struct BlackJackSettings : CardGameSettings {
    std::vector<BlackJackPoint> points;  // a sum that isn't there is worth itself
    std::optional<ShopOffer> blackJackOffer;
    int32_t targetPoints = 21;
    RECORD(BlackJackSettings, unlockLevel, startPoints, previewLevel, milestones, points, blackJackOffer, targetPoints)

    std::optional<ShopOffer>& Offer() { return blackJackOffer; }
};

// The server's word.
struct BlackJackEventMsg {
    int64_t id = 0, endTimestamp = 0;
    BlackJackSettings settings;
    RECORD(BlackJackEventMsg, id, endTimestamp, settings)
};

enum class BlackJackDealStatus : int32_t { Continue, Lost, BlackJack };

// A card, or that the player has kept what lay there.
struct BlackJackDeal {
    std::optional<CardRankInfo> Card;
    BlackJackDealStatus Status = BlackJackDealStatus::Continue;
    int32_t Sum = 0;
};

struct BlackJackState : CardGameState {
    RankDeck Table;  // as they were dealt
    RankDeck Deck;   // taken from its end
    RECORD(BlackJackState, Id, EndTimestamp, Table, Deck, MilestonePoints, MilestoneIndex, TotalPoints, TotalSimulations, BoughtOffer)

    std::optional<BlackJackSettings> settings;  // not saved

    void Begin();
    int32_t CurrentSum() const;  // an ace counts 1, pictures count 10
    int32_t GetPointsBySum(int32_t sum) const;
    BlackJackDeal Deal();
    BlackJackDeal CashOut();
    void PutOnTop(int32_t rank);  // of the deck: the next card has it
};
