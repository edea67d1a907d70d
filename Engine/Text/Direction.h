#pragma once

#include "Engine/Text/Markup.h"

// The reading direction of each character, as in the bidirectional algorithm of Unicode: even numbers are left to right, odd ones right
// to left. Higher numbers are nested in lower ones, like a phone number in a Hebrew sentence. Control characters that change the
// direction are ignored, because a player's name must not turn the sentence around it.
using Directions = List<int8_t, ShortTextLength>;
Directions FindDirections(const StyledText& text);

// Takes the directions of a row in reading order. Returns the indices of its characters as they appear from left to right.
List<int, ShortTextLength> FindVisualOrder(Directions directions);
