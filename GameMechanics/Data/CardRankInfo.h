#pragma once

#include "Utility/Record.h"

// The numbers of all these are stored in level files and must stay.

ENUM(CardSuit, int32_t, Diamonds = 1, Clubs, Hearts, Spades)

ENUM(CardColor, int32_t, Red = 1, Black, Mixed)

// A rank and a suit. "None" is a state of its own: a stock card has no rank until it is drawn.
struct CardRankInfo {
    int32_t Rank = 1;  // 1 Ace to 13 King
    ::CardSuit CardSuit = ::CardSuit::Hearts;
    RECORD(CardRankInfo, Rank, CardSuit)

    static constexpr int32_t NoRank = INT32_MIN;
    static CardRankInfo None() { return {NoRank, ::CardSuit::Hearts}; }
    bool IsNone() const { return Rank == NoRank; }
    explicit operator bool() const { return !IsNone(); }

    bool operator==(const CardRankInfo&) const = default;

    // Neighbours, with King and Ace beside each other. Suits play no part.
    bool IsSuccessive(const CardRankInfo& other) const {
        int difference = Rank - other.Rank;
        return difference == 1 || difference == -1 || difference == 12 || difference == -12;
    }
};

// Both ranks of a card that shows two.
struct FullCardRankInfo {
    CardRankInfo Main = CardRankInfo::None();
    CardRankInfo Secondary = CardRankInfo::None();
    bool operator==(const FullCardRankInfo&) const = default;
};

// The deck and its neighbours.
struct SuitHelper {
    static constexpr int MinCardValue = 1, MaxCardValue = 13;
    static constexpr CardSuit AllSuits[] = {CardSuit::Diamonds, CardSuit::Clubs, CardSuit::Hearts, CardSuit::Spades};

    static int NextRank(int rank) { return rank == MaxCardValue ? MinCardValue : rank + 1; }
    static int PrevRank(int rank) { return rank == MinCardValue ? MaxCardValue : rank - 1; }
    static CardRankInfo NextCard(CardRankInfo card) { return {NextRank(card.Rank), card.CardSuit}; }
    static CardRankInfo PrevCard(CardRankInfo card) { return {PrevRank(card.Rank), card.CardSuit}; }

    // 52 cards: suits by number, each from Ace to King.
    template <class List>
    static void AppendFullDeck(List& deck) {
        for (auto suit : AllSuits)
            for (int rank = MinCardValue; rank <= MaxCardValue; ++rank)
                deck.push_back({rank, suit});
    }
};
