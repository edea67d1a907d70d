#pragma once

#include "Engine/Text/Markup.h"

// Which way each character is read: an even number from left to right, an odd one from right to left. Higher numbers lie
// inside lower ones, like a phone number in a Hebrew sentence. Covers texts as people write them, not the whole of
// Unicode's rules: explicit direction marks have no effect.
using Directions = List<uint8_t, ShortText>;
Directions FindDirections(const StyledText& text);

// The order in which a row's parts are seen from left to right, given their directions as they are read.
List<size_t, ShortText> OrderAsSeen(const Directions& directions);
