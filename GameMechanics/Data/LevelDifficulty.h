#pragma once

#include "Utility/Record.h"

// Files and messages contain the numbers of these values, so the numbers must stay as they are.
ENUM(LevelDifficulty, int32_t, Hard, ExtraHard, Regular, Bonus)
