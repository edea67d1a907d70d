#pragma once

#include "Engine/Text/Markup.h"

// Which way each character is read: an even number from left to right, an odd one from right to left. Higher numbers lie
// inside lower ones, like a phone number in a Hebrew sentence. Marks that turn all that follows have no effect: a player's name
// must not turn the sentence around it.
using Directions = List<int8_t, ShortText>;
Directions FindDirections(const StyledText& text);

// The order in which a row's parts are seen from left to right, given their directions as they are read.
List<int, ShortText> OrderAsSeen(Directions directions);
