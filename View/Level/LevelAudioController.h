#pragma once

#include "Engine/Scene/SceneObject.h"

class BaseUserAction;

// Each card played in a row sounds a step higher.
class LevelAudioController : public Component {
public:
    static constexpr int TotalClickTonalPoints = 16;

    int CurrentStreak() const { return _currentStreak; }
    void PlayCardClicked();
    void OnUserAction(BaseUserAction& action);  // before it is shown

private:
    int _currentStreak = 0;
};
