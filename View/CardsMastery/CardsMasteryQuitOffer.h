#pragma once

#include "View/Level/Popup/QuitLevelOffer.h"

// Some of the points that giving up would cost, for a video. Then the level is given up.
class CardsMasteryQuitOffer : public QuitLevelOffer {
public:
    bool Show(LevelViewController& level) override;

private:
    void OnClick();
    Routine SavePoints();
};
