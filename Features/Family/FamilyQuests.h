#pragma once

#include <cstdint>

enum class QuestType : int32_t;
struct LevelFinishedArgs;

// How much a finished level counts for a quest. Lost levels may count, too.
int32_t CalculateProgress(QuestType type, const LevelFinishedArgs& level);
