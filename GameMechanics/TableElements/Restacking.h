#pragma once

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/UserActions/ReturnCardToTable.h"
#include "GameMechanics/UserActions/BaseCardAction.h"

#include <algorithm>

// What moves share that lay the cards of an element onto each other anew. Each remembers a list of them, the lowest first,
// whose entries begin with the card and what covered it before.
struct Restacking {
    // It is leaving the table, or has left it already.
    static const Card* FindPlayedCard(BaseUserAction* move) {
        auto* play = move ? move->AsCardAction() : nullptr;
        return play && play->Success() ? &play->BaseCard : nullptr;
    }

    // Each card covers whatever of those below it touches. Nothing covers them yet.
    template <class Cards, class Touches>
    static void CoverAnew(Cards& cards, Touches touches) {
        for (size_t above = cards.size(); above-- > 0;)
            for (size_t below = above; below-- > 0;)
                if (touches(cards[above], cards[below]))
                    cards[below].MyCard->SettingsInfo.BlockedBy.push_back(cards[above].MyCard->Id);
    }

    // Those that act by themselves and lie open now. They don't wait for the next move: there may be none.
    template <class Cards>
    static List<int32_t> FindFreed(const Cards& cards) {
        List<int32_t> freed;
        for (auto& info : cards)
            if (!info.BlockedBy.empty() && info.MyCard->IsOpen() && info.MyCard->ActsByItself())
                freed.push_back(info.MyCard->Id);
        return freed;
    }

    // A card that comes back must find the others as it left them.
    template <class Cards>
    static bool ComesBackOver(const Cards& cards, const BaseUserAction* undo) {
        auto* returned = cards.empty() ? nullptr : dynamic_cast<const ReturnCardToTable*>(undo);
        return returned &&
               std::any_of(cards.begin(), cards.end(), [&](auto& info) { return returned->BlockingCards.Contains(info.MyCard->Id); });
    }
};
