#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

#include <memory>

// Replaces a video where there are no real ones, as on a desktop. Closes by itself at its end.
class TestVideoPopup : public Popup {
public:
    Ref<Label> secondsLeft;

    static Answer<bool> Watch();  // returns whether the player watched it to the end

private:
    void OnStart() override { StartRoutine(Play()); }
    Routine Play();

    std::shared_ptr<bool> _isWatched;
};
