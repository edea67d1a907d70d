#pragma once

#include "Features/CardGames/CardGameState.h"

struct BlackJackPoint {
    int32_t Sum = 0, Points = 0;  // the points for a sum of cards
    RECORD(BlackJackPoint, Sum, Points)
};

struct BlackJackSettings : CardGameSettings {
    std::vector<BlackJackPoint> points;  // a sum that isn't in the list gives as many points as the sum itself
    std::optional<ShopOffer> blackJackOffer;
    int32_t targetPoints = 21;
    RECORD(BlackJackSettings, unlockLevel, startPoints, previewLevel, milestones, points, blackJackOffer, targetPoints)

    std::optional<ShopOffer>& Offer() { return blackJackOffer; }
};

// The event as the server sends it.
struct BlackJackEventMsg {
    int64_t id = 0, endTimestamp = 0;
    BlackJackSettings settings;
    RECORD(BlackJackEventMsg, id, endTimestamp, settings)
};

// Analytics events contain the numbers: never change one.
enum class BlackJackDealStatus : int32_t { Continue = 0, Lost = 1, BlackJack = 2 };

// The result after a card was dealt or the player has stopped. `Card` is empty if the player has stopped.
struct BlackJackDeal {
    std::optional<CardRankInfo> Card;
    BlackJackDealStatus Status = BlackJackDealStatus::Continue;
    int32_t Sum = 0;
};

struct BlackJackState : CardGameState {
    RankDeck Table;  // the open cards, in the order in which they were dealt
    RankDeck Deck;   // the last card is dealt next
    RECORD(BlackJackState, Id, EndTimestamp, Table, Deck, MilestonePoints, MilestoneIndex, TotalPoints, TotalSimulations, BoughtOffer)

    std::optional<BlackJackSettings> settings;  // not saved

    void Begin();
    int32_t CurrentSum() const;  // an ace counts 1; jack, queen and king count 10
    int32_t GetPointsBySum(int32_t sum) const;
    BlackJackDeal Deal();
    BlackJackDeal CashOut();
    void PutOnTop(int32_t rank);  // puts a card of this rank on top of the deck
};
