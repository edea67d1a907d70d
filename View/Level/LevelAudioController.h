#pragma once

#include "View/Level/LevelPart.h"

// Each card played in a row sounds a step higher.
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
