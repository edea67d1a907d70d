#include "View/Level/LevelRounds.h"

LevelRounds& GetLevelRounds() {
    static auto& rounds = *new LevelRounds("rounds that levels are counted in");
    return rounds;
}

std::optional<LevelRound> LevelRound::Next() {
    for (auto& event : GetLevelRounds())
        if (auto round = event.value())
            return round;
    return {};
}
