#pragma once

#include "Utility/List.h"

class Card;

// The cards played or drawn so far; the last one is what table cards are played onto.
class WastePileController {
public:
    List<Card*, 64> WasterCards;
    bool MovedInitialCard = false;  // the level's first card has been laid; stays so

    void AddCardToWaste(Card& card) {
        WasterCards.push_back(&card);
        MovedInitialCard = true;
    }
    bool RemoveCardFromWaste(Card& card) {
        if (!WasterCards.empty() && WasterCards.back() == &card) {
            WasterCards.pop_back();
            return true;
        }
        return WasterCards.Remove(&card);
    }
    Card* GetTopItem() const { return WasterCards.empty() ? nullptr : WasterCards.back(); }
    bool IsEmpty() const { return WasterCards.empty(); }
    bool IsInitialState() const { return WasterCards.size() == 1; }
    int IndexOf(Card& card) const { return WasterCards.IndexOf(&card); }
    bool IsInWaste(Card& card) const { return IndexOf(card) >= 0; }
};

// The free wildcards of a run.
class WildcardLogicController {
public:
    int FreeAmount = 0;
    bool IsEnabled = true;
    bool HasFree() const { return FreeAmount > 0; }
};
