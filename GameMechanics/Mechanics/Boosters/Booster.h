#pragma once

#include "GameMechanics/Data/RewardType.h"

#include <span>
#include <string_view>

class BoosterAction;
class Card;
class SolitaireEngine;

// A helper that the player aims at a card on the table. All that tells one from the others is its row here.
struct Booster {
    RewardType Type;
    BoosterAction& (*CreateAction)(SolitaireEngine& engine, Card& target);
    std::string_view Sprite;
    std::string_view DescriptionTerm;
    bool NeedsCardWithColor;

    static std::span<const Booster> All();
    static const Booster& Get(RewardType type);

    // The one answer that arming, the move and the choice of further cards rely on.
    bool CanTake(const Card& card) const;
    bool IsPlayable(SolitaireEngine& engine) const;  // some card can be taken
};
