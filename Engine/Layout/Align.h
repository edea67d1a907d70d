#pragma once

#include "Utility/Record.h"

// Where something is placed in a larger area, such as a text in its box.
ENUM(Align, uint8_t, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight)
