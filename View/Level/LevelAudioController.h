#pragma once

#include "View/Level/LevelPart.h"

// Plays the sound of each played card, a step higher for every card in a row. A draw starts again from the lowest.
class LevelAudioController : public LevelPart {
public:
    static constexpr int TotalClickTonalPoints = 16;

    int CurrentStreak() const { return _currentStreak; }
    void PlayCardClicked();

    void Initialize(LevelViewController&) override {}
    void OnBeforeStartViewAction(BaseUserAction& action) override;

private:
    void OnStarted() override;

    int _currentStreak = 0;
};
