#pragma once

#include <cstdint>

enum class QuestType : int32_t;
struct LevelFinishedArgs;

// How much a level that has just ended counts for somebody's wish; a lost one, too.
int32_t CalculateProgress(QuestType type, const LevelFinishedArgs& level);
