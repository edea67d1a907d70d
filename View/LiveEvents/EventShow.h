#pragma once

#include "View/LiveEvents/LiveEventTutorialComponent.h"

// A demo for ./play --show UI/EventShow: the popups and messages that explain or announce an event.
class EventShow : public Component {
public:
    Ref<LiveEventTutorialComponent> messages;

private:
    void ShowTutorial();
    void ShowPreview();
    void ShowMessage() { StartRoutine(messages->ShowNextStep()); }
};
