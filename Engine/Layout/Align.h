#pragma once

#include "Utility/Record.h"

// Where something lies in a room that is larger than it: children in a group, a text in its box.
ENUM(Align, uint8_t, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight)
