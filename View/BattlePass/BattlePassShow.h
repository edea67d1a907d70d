#pragma once

#include "Engine/Scene/Component.h"

// The Season Pass of the local server, somewhere on its way. For `--show UI/SeasonPassShow`.
class BattlePassShow : public Component {
public:
    int step = 7, points = 4, wonPoints = 0;  // the last ones are still to be walked
    bool isOwned = false, isOffer = false, isNew = false;

private:
    void OnStarted() override;
};
