#pragma once

#include "GameMechanics/Data/RewardType.h"

#include <span>
#include <string_view>

class BoosterAction;
class Card;
class SolitaireEngine;

// An item that the player uses on a card of the table. Everything in which the boosters differ is in the table of Booster.cpp.
struct Booster {
    RewardType Type;
    BoosterAction& (*CreateAction)(SolitaireEngine& engine, Card& target);
    std::string_view Sprite;
    std::string_view DescriptionTerm;
    bool NeedsCardWithColor;

    static std::span<const Booster> All();
    static const Booster& Get(RewardType type);

    // Returns whether the booster can be used on this card. The booster's button, its move and the selection of further
    // cards all use this function.
    bool CanBeUsedOn(const Card& card) const;
    bool IsPlayable(SolitaireEngine& engine) const;  // true if it can be used on at least one card of the table
};
