#pragma once

#include "View/LiveEvents/LiveEventTutorialComponent.h"

// Shows how events explain and announce themselves, for ./play --show UI/EventShow.
class EventShow : public Component {
public:
    Ref<LiveEventTutorialComponent> messages;

private:
    void ShowTutorial();
    void ShowPreview();
    void ShowMessage() { StartRoutine(messages->ShowNextStep()); }
};
