#pragma once

#include "Utility/Record.h"

struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;
    RECORD(Padding, left, top, right, bottom)
};
