#pragma once

#include "Utility/Record.h"

// Level files and saves contain the numbers: never change one.
ENUM(CardSuit, int32_t, Diamonds = 1, Clubs = 2, Hearts = 3, Spades = 4)

// Level files, saves and messages contain the numbers: never change one.
ENUM(CardColor, int32_t, Red = 1, Black = 2, Mixed = 3)

// A rank and a suit, or none: a card in the stock has no rank until it is drawn.
struct CardRankInfo {
    int32_t Rank = 1;  // from 1 (Ace) to 13 (King)
    ::CardSuit CardSuit = ::CardSuit::Hearts;
    RECORD(CardRankInfo, Rank, CardSuit)

    static constexpr int32_t NoRank = INT32_MIN;
    static CardRankInfo None() { return {NoRank, ::CardSuit::Hearts}; }
    bool IsNone() const { return Rank == NoRank; }
    explicit operator bool() const { return !IsNone(); }

    bool operator==(const CardRankInfo&) const = default;

    // Returns whether the ranks are neighbours. King and Ace are neighbours, too; suits don't matter.
    bool IsSuccessive(const CardRankInfo& other) const {
        int difference = Rank - other.Rank;
        return difference == 1 || difference == -1 || difference == 12 || difference == -12;
    }
};

// The ranks of a card that can show two ranks, for example a domino.
struct FullCardRankInfo {
    CardRankInfo Main = CardRankInfo::None();
    CardRankInfo Secondary = CardRankInfo::None();
    bool operator==(const FullCardRankInfo&) const = default;
};

// Functions for ranks and full decks.
struct SuitHelper {
    static constexpr int MinCardValue = 1, MaxCardValue = 13;
    static constexpr CardSuit AllSuits[] = {CardSuit::Diamonds, CardSuit::Clubs, CardSuit::Hearts, CardSuit::Spades};

    static int NextRank(int rank) { return rank == MaxCardValue ? MinCardValue : rank + 1; }
    static int PrevRank(int rank) { return rank == MinCardValue ? MaxCardValue : rank - 1; }
    static CardRankInfo NextCard(CardRankInfo card) { return {NextRank(card.Rank), card.CardSuit}; }
    static CardRankInfo PrevCard(CardRankInfo card) { return {PrevRank(card.Rank), card.CardSuit}; }

    // Appends 52 cards: the suits in the order of their numbers, each from Ace to King.
    template <class List>
    static void AppendFullDeck(List& deck) {
        for (auto suit : AllSuits)
            for (int rank = MinCardValue; rank <= MaxCardValue; ++rank)
                deck.push_back({rank, suit});
    }
};
