#pragma once

#include "Utility/Registrations.h"

#include <optional>

// The order in which the events are asked for the player's next round. The first round that one of them returns is shown.
enum class LevelRoundsOrder { NextLeagueRound };

// The next level of an event that counts its levels in rounds, for example a league. While the player takes part, home's Play button and
// the popup before the level show the round instead of the level's number. They use the colours of the league, whatever the level's
// difficulty. The event registers its function at the end of its .cpp:
//
//     LEVEL_ROUNDS(NextLeagueRound)  // std::optional<LevelRound> NextLeagueRound(): empty while the player doesn't take part
struct LevelRound {
    int number;  // counted from 1
    const char *title, *playLabel;  // keys of texts in assets/Words that contain the number

    static std::optional<LevelRound> Next();  // returns the round of the first event that has one
};

using LevelRounds = Registrations<std::optional<LevelRound> (*)()>;
LevelRounds& GetLevelRounds();

#define LEVEL_ROUNDS(function) static const bool isLevelRounds##function = GetLevelRounds().Add(LevelRoundsOrder::function, &function);
