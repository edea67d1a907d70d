#pragma once

#include "View/Level/Popup/QuitLevelOffer.h"

// Some of the points that giving up would cost, for a video. Then the level is given up, so it stays hidden until the popup names
// what is lost: beside "5 more cards" it would look like more of them.
class CardsMasteryQuitOffer : public QuitLevelOffer {
public:
    bool Show(LevelViewController& level) override;

private:
    void OnClick();
    Routine SavePoints();
};
