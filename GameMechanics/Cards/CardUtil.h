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

// What a card that was put onto the table during play covers, and where it lies.
struct SpawnedCard {
    List<int32_t> BlockedElements;
    ::Card* Card = nullptr;
    Vector3 Position, Rotation;
};

struct CardRankPairs {
    int32_t Rank1, Rank2;
    bool operator==(const CardRankPairs&) const = default;
};

// Fixed tables and questions that many rules share.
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

    // The ranks that add up to this one, in both orders; Ace and King where none do.
    static List<CardRankPairs, 13> GetPossiblePairs(int rank);

    // What jelly, ribbons, ivy and the like ask of the card that is to open them.
    static bool IsMatchingAny(Card& card, const CardFiltersList& conditions);
    static bool IsWildcardOrMatching(Card& card, const CardFiltersList& conditions);

    // How many elements in play this one alone covers.
    static int GetNumberOfOnlyBlockingElements(SolitaireEngine& engine, const TableElement& element);
    // How many layers of elements in play lie under it.
    static int GetBlockedDepth(SolitaireEngine& engine, const TableElement& element);
    // What lies under an element directly or through others, as the records say.
    static List<const TableElementSettings*> FindAllBlockedElements(const TableElementSettings& element,
                                                                    const List<const TableElementSettings*>& others);
    // How much a propeller should spare a card: the player could still use it in a row.
    static int CalculateStreakPotentialPropellerWeight(const List<Card*, 16>& openCards, Card* pileCard, Card& targetCard);
    // Which of these cards its rectangle overlaps.
    static List<int32_t> FindAllBlockedElements(TableElement& element, const List<TableElement*, 16>& others);

    // A place for a card that is dealt during play, by two draws.
    static Vector3 GetRandomPlace(CardRandomnessProvider& random, const SpawnRect& area);

    // Puts new cards onto the table, over whatever lies there. The records get new ids and stay in use.
    static List<SpawnedCard> SpawnCards(SolitaireEngine& engine, BaseUserAction* owner, const List<CardSettingsInfo*>& records);
    static void TakeBackCards(SolitaireEngine& engine, BaseUndoAction& undo, const List<SpawnedCard>& spawned);
};
