#pragma once

#include "Utility/Record.h"

// Level files contain the numbers: never change one.
ENUM(CardEffectType, int32_t, Freeze = 1, Bomb = 2, Box = 3, Counter = 4, Runway = 5, Airplane = 6, ScrollHiddenEffect = 7,
     SemaphoreCloudHiddenEffect = 8, Tied = 9, Hint = 10, Jelly = 11, PackedBox = 12, RopePoint = 13, RandomEffect = 14, WindowBlinds = 15,
     PaperMerge = 16, Oyster = 17, JuiceIngredient = 18, Generator = 19, MagicBox = 20, DirectionalScrollHiddenEffect = 21, CardDealer = 22,
     LuggageTrack = 23, BushEffect = 24, SliderBoxEffect = 25, PaintRoller = 26, Scarf = 27, IceAreaCardEffect = 28, Split = 29,
     MailBoxIngredient = 30, MagicPackedBox = 31)

// Returns true for effects that only table elements create, but that a level file may contain in an EffectsList. They are ignored there.
constexpr bool IsMadeByElement(CardEffectType type) {
    switch (type) {
    case CardEffectType::WindowBlinds:
    case CardEffectType::LuggageTrack:
    case CardEffectType::BushEffect:
    case CardEffectType::SliderBoxEffect:
    case CardEffectType::IceAreaCardEffect:
    case CardEffectType::MailBoxIngredient: return true;
    default: return false;
    }
}
