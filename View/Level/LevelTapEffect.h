#pragma once

#include "Engine/Particles/Particles.h"

enum class CardColor : int32_t;

struct TapStreakData {
    int32_t Streak = 0;
    float RateOverTime = 0;
    RECORD(TapStreakData, Streak, RateOverTime)
};

// One kind of particle in a LevelTapEffect. The config says how many of them fly, depending on how many cards were played in a row.
class TapStreakEffect : public Component {
public:
    Ref<Particles> myParticle;
    std::vector<TapStreakData> config;  // one entry for each number of cards in a row, starting with 1

    void SetStreak(int index);  // uses the last entry if more cards were played in a row
};

// The particle burst at a played card. It gets richer with every card that is played in a row.
class LevelTapEffect : public Component {
public:
    std::vector<Ref<Particles>> particles;
    std::vector<Ref<TapStreakEffect>> taps;
    Colour redColour, blackColour;

    void SetStreak(int streak);
    void SetColour(CardColor colour);  // CardColor::Mixed changes nothing
};
