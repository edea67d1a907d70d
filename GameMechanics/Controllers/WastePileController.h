#pragma once

#include "Utility/List.h"

class Card;

// The waste pile: all cards that were drawn or played. The last card lies on top, and the next card from the table must fit it.
class WastePileController {
public:
    List<Card*, 64> WasterCards;
    bool MovedInitialCard = false;  // true once the first card of the level was drawn; never reset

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
