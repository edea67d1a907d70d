#pragma once

#include "View/Level/LevelPart.h"

// Plays a sound for each played card, one tone higher for every card in a row. A draw from the stock starts again with the lowest tone.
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
