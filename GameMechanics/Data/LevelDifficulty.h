#pragma once

#include "Utility/Record.h"

// Messages contain the numbers: never change one.
ENUM(LevelDifficulty, int32_t, Hard = 0, ExtraHard = 1, Regular = 2, Bonus = 3)
