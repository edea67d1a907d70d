#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

#include <memory>

// In place of a video where there are none. It ends by itself.
class TestVideoPopup : public Popup {
public:
    Ref<Label> secondsLeft;

    static Answer<bool> Watch();  // whether to the end

private:
    void OnStart() override { StartRoutine(Play()); }
    Routine Play();

    std::shared_ptr<bool> _isWatched;
};
