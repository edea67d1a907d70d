#pragma once

#include "View/Popup/Popup.h"

class Label;

// Tells the player that won levels bring stars, and has a button that starts the next level.
class PlayLevelStarsPopup : public Popup {
public:
    Ref<Label> title;

    static void Show(bool earn);

private:
    void OnPlayClicked();
};
