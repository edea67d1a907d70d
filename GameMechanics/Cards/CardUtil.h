#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "Utility/List.h"
#include "Utility/Vector.h"

class BaseUserAction;
class Card;
class SolitaireEngine;
class TableElement;
struct CardSettingsInfo;

// What a card that was put onto the table during play covers, and where it lies.
struct SpawnedCard {
    List<int32_t> BlockedElements;
    ::Card* Card = nullptr;
    Vector3 Position, Rotation;
};

// Fixed tables and questions that many rules share.
struct CardUtil {
    static constexpr Vector2 RegularCardSize{133, 197};
    static constexpr CardSuit RedCards[] = {CardSuit::Diamonds, CardSuit::Hearts};
    static constexpr CardSuit BlackCards[] = {CardSuit::Spades, CardSuit::Clubs};
    static constexpr CardColor Colors[] = {CardColor::Black, CardColor::Red};
    static constexpr CardSuit Suits[] = {CardSuit::Diamonds, CardSuit::Hearts, CardSuit::Clubs, CardSuit::Spades};

    static CardColor GetColor(CardSuit suit) {
        return suit == CardSuit::Clubs || suit == CardSuit::Spades ? CardColor::Black : CardColor::Red;
    }
    static bool ContainsSuit(CardColor color, CardSuit suit) {
        if (color == CardColor::Red)
            return suit == CardSuit::Diamonds || suit == CardSuit::Hearts;
        return color == CardColor::Black && (suit == CardSuit::Clubs || suit == CardSuit::Spades);
    }

    // How many elements in play this one alone covers.
    static int GetNumberOfOnlyBlockingElements(SolitaireEngine& engine, const TableElement& element);
    // How many layers of elements in play lie under it.
    static int GetBlockedDepth(SolitaireEngine& engine, const TableElement& element);
    // Which of these cards its rectangle overlaps.
    static List<int32_t> FindAllBlockedElements(TableElement& element, const List<TableElement*, 16>& others);

    // Puts new cards onto the table, over whatever lies there. The records get new ids and stay in use.
    static List<SpawnedCard> SpawnCards(SolitaireEngine& engine, BaseUserAction* owner, const List<CardSettingsInfo*>& records);
};
