#pragma once

#include "Utility/Record.h"

ENUM(CardEffectType, int32_t, Freeze = 1, Bomb, Box, Counter, Runway, Airplane, ScrollHiddenEffect, SemaphoreCloudHiddenEffect, Tied, Hint,
     Jelly, PackedBox, RopePoint, RandomEffect, WindowBlinds, PaperMerge, Oyster, JuiceIngredient, Generator, MagicBox,
     DirectionalScrollHiddenEffect, CardDealer, LuggageTrack, BushEffect, SliderBoxEffect, PaintRoller, Scarf, IceAreaCardEffect, Split,
     MailBoxIngredient, MagicPackedBox)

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
