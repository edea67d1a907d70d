#pragma once

#include <cstdint>

enum class QuestType : int32_t;
struct LevelFinishedArgs;

// Returns how much a finished level adds to the progress of a quest. Lost levels may count, too.
int32_t CalculateProgress(QuestType type, const LevelFinishedArgs& level);
