#pragma once

#include <cstdint>

class Card;

enum class CardEffectType : int32_t;

// The mechanics that put effects onto cards of their own choice.
enum class EffectGiver : uint8_t {
    Generator,  // throws ice or jelly
    Bush,       // throws ivy
    Mailbox,    // puts letters onto cards when the level starts
    Juicer      // puts fruit onto cards when the level starts
};

// Returns whether the mechanic leaves out cards that have this effect.
bool IsHinderedBy(EffectGiver giver, CardEffectType effect);

// Returns whether the card has an active effect that hinders the mechanic.
bool HasHinderingEffect(const Card& card, EffectGiver giver);
