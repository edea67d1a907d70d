#pragma once

#include "Engine/Particles/Particles.h"

enum class CardColor : int32_t;

struct TapStreakData {
    int32_t Streak = 0;
    float RateOverTime = 0;
    RECORD(TapStreakData, Streak, RateOverTime)
};

// One kind of snip in the burst: how many fly at which card of a run.
class TapStreakEffect : public Component {
public:
    Ref<Particles> myParticle;
    std::vector<TapStreakData> config;  // for the first card of a run, the second and so on

    void SetStreak(int index);  // runs longer than the list stay at its end
};

// The burst at a played card: the longer the run, the richer.
class LevelTapEffect : public Component {
public:
    std::vector<Ref<Particles>> particles;
    std::vector<Ref<TapStreakEffect>> taps;
    Colour redColour, blackColour;

    void SetStreak(int streak);
    void SetColour(CardColor colour);  // a card of both colours leaves the burst as it is
};
