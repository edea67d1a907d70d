#pragma once

#include "Engine/Scene/Component.h"

// Shows the Season Pass of the local server with the given progress. For `--show UI/SeasonPassShow`.
class BattlePassShow : public Component {
public:
    int step = 7, points = 4, wonPoints = 0;  // wonPoints: how many of these points are new, so that the popup still has to show them
    bool isOwned = false, isOffer = false, isNew = false;

private:
    void OnStarted() override;
};
