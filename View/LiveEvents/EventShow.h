#pragma once

#include "View/LiveEvents/LiveEventTutorialComponent.h"

// Behind ./play --show UI/EventShow: what events explain and announce themselves with.
class EventShow : public Component {
public:
    Ref<LiveEventTutorialComponent> messages;

private:
    void ShowTutorial();
    void ShowPreview();
    void ShowMessage() { StartRoutine(messages->ShowNextStep()); }
};
