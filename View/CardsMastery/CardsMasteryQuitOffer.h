#pragma once

#include "View/Level/Popup/QuitLevelOffer.h"

// When the player gives up a level, offers to keep some of the points for Favorite Color in return for a video. Watching it also gives up
// the level. So the offer stays hidden until the popup names what is lost: beside "5 more cards" it would look like an offer to play on.
class CardsMasteryQuitOffer : public QuitLevelOffer {
public:
    bool Show(LevelViewController& level) override;

private:
    void OnClick();
    Routine SavePoints();
};
