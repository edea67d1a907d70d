#pragma once

#include <cstdint>

enum class CardType : int32_t;
struct CardSettingsInfo;
class Card;
class SolitaireEngine;

// Makes the card that a record describes, with its effects; none for a type that is no card.
struct CardFactory {
    static Card* CreateCardByType(CardSettingsInfo& settings, SolitaireEngine& engine);
    static bool HasKind(CardType type);
};
