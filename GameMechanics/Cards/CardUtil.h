#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "Utility/List.h"
#include "Utility/Vector.h"

class BaseUndoAction;
class BaseUserAction;
class Card;
class CardRandomnessProvider;
class SolitaireEngine;
class TableElement;
struct CardSettingsInfo;
struct SpawnRect;
struct TableElementSettings;

// A card that a move has put onto the table, with the ids of the elements that it covers and its place.
struct SpawnedCard {
    List<int32_t> BlockedElements;
    ::Card* Card = nullptr;
    Vector3 Position, Rotation;
};

struct CardRankPairs {
    int32_t Rank1, Rank2;
    bool operator==(const CardRankPairs&) const = default;
};

// Constants and functions that many rules share.
struct CardUtil {
    static constexpr Vector2 RegularCardSize{133, 197};
    static constexpr CardSuit RedCards[] = {CardSuit::Diamonds, CardSuit::Hearts};
    static constexpr CardSuit BlackCards[] = {CardSuit::Spades, CardSuit::Clubs};
    static constexpr CardFilter BlackColorFilter{CardFilterType::Color, CardColor::Black};
    static constexpr CardFilter RedColorFilter{CardFilterType::Color, CardColor::Red};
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

    // Returns all pairs of ranks whose sum is the given rank, each pair in both orders. An Ace (1) has no such
    // pair, so returns Ace and King.
    static List<CardRankPairs, 13> GetPossiblePairs(int rank);

    // Return whether a card meets one of the conditions, for example those for removing jelly from another card. The second function
    // also accepts every wildcard.
    static bool IsMatchingAny(Card& card, const CardFiltersList& conditions);
    static bool IsWildcardOrMatching(Card& card, const CardFiltersList& conditions);

    // Returns how many elements in play are covered only by the given element.
    static int GetNumberOfOnlyBlockingElements(SolitaireEngine& engine, const TableElement& element);
    // Returns how many layers of elements in play lie under the given element.
    static int GetBlockedDepth(SolitaireEngine& engine, const TableElement& element);
    // Returns those of the others that lie under the given element, directly or below other elements,
    // according to their BlockedBy lists.
    static List<const TableElementSettings*> FindAllBlockedElements(const TableElementSettings& element,
                                                                    const List<const TableElementSettings*>& others);
    // Returns the part of a copter's weight for targetCard that depends on how useful the card still is for the player: 0 if it fits
    // no other card, and the lower, the more cards it fits.
    static int CalculateStreakPotentialPropellerWeight(const List<Card*, 16>& openCards, Card* pileCard, Card& targetCard);
    // Returns the ids of the cards among the others that overlap the element.
    static List<int32_t> FindAllBlockedElements(TableElement& element, const List<TableElement*, 16>& others);

    // Returns a random place for a card that is dealt during play. Uses two random numbers, one for x and one for y.
    static Vector3 GetRandomPlace(CardRandomnessProvider& random, const SpawnRect& area);

    // Creates cards from copies of these records, with new ids, and puts them onto the table, over everything that lies there.
    static List<SpawnedCard> SpawnCards(SolitaireEngine& engine, BaseUserAction* owner, const List<CardSettingsInfo*>& records);
    static void RemoveSpawnedCards(SolitaireEngine& engine, BaseUndoAction& undo, const List<SpawnedCard>& spawned);
};
