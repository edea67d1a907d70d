#pragma once

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/UserActions/ReturnCardToTable.h"
#include "GameMechanics/UserActions/BaseCardAction.h"

#include <algorithm>

// Functions for moves that restack the cards of an element. Such a move has a list of these cards, the lowest first. Each entry of the
// list has the members MyCard, the card, and BlockedBy, the ids of the elements that covered the card before.
struct Restacking {
    // Returns the card that this move plays, or null. That card is leaving the table or has left it already.
    static const Card* FindPlayedCard(BaseUserAction* move) {
        auto* play = move ? move->AsCardAction() : nullptr;
        return play && play->Success() ? &play->BaseCard : nullptr;
    }

    // Adds each card to the BlockedBy lists of the cards below it that it touches. These lists must be empty before.
    template <class Cards, class Touches>
    static void RecalculateCovers(Cards& cards, Touches touches) {
        for (size_t above = cards.size(); above-- > 0;)
            for (size_t below = above; below-- > 0;)
                if (touches(cards[above], cards[below]))
                    cards[below].MyCard->SettingsInfo.BlockedBy.push_back(cards[above].MyCard->Id);
    }

    // Returns the ids of cards that were covered before, are open now and act by themselves. These cards must act at once, because
    // there may be no next move.
    template <class Cards>
    static List<int32_t> FindUncoveredSelfActingCards(const Cards& cards) {
        List<int32_t> freed;
        for (auto& info : cards)
            if (!info.BlockedBy.empty() && info.MyCard->IsOpen() && info.MyCard->ActsByItself())
                freed.push_back(info.MyCard->Id);
        return freed;
    }

    // Returns whether the undo returns a card to the table that covered one of the restacked cards. Then the restacking must be undone
    // first, so that the returning card covers the same cards as before.
    template <class Cards>
    static bool ReturnsCoveringCard(const Cards& cards, const BaseUserAction* undo) {
        auto* returned = cards.empty() ? nullptr : dynamic_cast<const ReturnCardToTable*>(undo);
        return returned &&
               std::any_of(cards.begin(), cards.end(), [&](auto& info) { return returned->BlockingCards.Contains(info.MyCard->Id); });
    }
};
