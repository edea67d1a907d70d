#pragma once

#include "Engine/Scene/Component.h"

// Shows the Season Pass of the local server with the given progress. For `--show UI/SeasonPassShow`.
class BattlePassShow : public Component {
public:
    int step = 7, points = 4, wonPoints = 0;  // wonPoints: the last ones of these points, which are still to be shown
    bool isOwned = false, isOffer = false, isNew = false;

private:
    void OnStarted() override;
};
