#pragma once

#include "View/Level/Popup/QuitLevelOffer.h"

// When the player gives up a level, offers to keep some of the points for the event Favorite Color in return for watching a video.
// Accepting the offer also gives up the level. So the offer stays hidden until the popup names what the player would lose. Beside the offer
// of 5 more cards, it would look like a way to continue the level.
class CardsMasteryQuitOffer : public QuitLevelOffer {
public:
    bool Show(LevelViewController& level) override;

private:
    void OnClick();
    Routine SavePoints();
};
