#include "View/Level/LevelRounds.h"

LevelRounds& GetLevelRounds() {
    static auto& rounds = *new LevelRounds(EnumeratorNames<LevelRoundsOrder>());
    return rounds;
}

std::optional<LevelRound> LevelRound::Next() {
    for (auto& event : GetLevelRounds())
        if (auto round = event.value())
            return round;
    return {};
}
