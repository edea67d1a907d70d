#include "View/Level/LevelTapEffect.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Cards/CardUtil.h"

#include <algorithm>

COMPONENT(TapStreakEffect, Component, myParticle, config)
COMPONENT(LevelTapEffect, Component, particles, taps, redColour, blackColour)

void TapStreakEffect::SetStreak(int index) {
    if (config.empty())
        return;
    int lastIndex = static_cast<int>(config.size()) - 1;
    auto& entry = config[static_cast<size_t>(std::clamp(index, 0, lastIndex))];
    myParticle->rate = entry.RateOverTime;
}

void LevelTapEffect::SetStreak(int streak) {
    for (auto& tap : taps)
        tap->SetStreak(streak - 1);
}

void LevelTapEffect::SetColour(CardColor colour) {
    if (colour == CardColor::Mixed)
        return;
    for (auto& particle : particles)
        particle->colour = colour == CardColor::Red ? redColour : blackColour;
}
