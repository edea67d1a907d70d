#pragma once

#include "Engine/Text/Label.h"

// Shows the numbered messages of a tutorial inside an event's popup. Each stays until the player taps it.
class LiveEventTutorialComponent : public Component {
public:
    Ref<SceneObject> step1, step1Holder;  // the message box, and the part of it that grows
    Ref<Label> message, step1TapToContinue;
    std::string localizationKeyPrefix;  // start of the texts' keys; the number of the message follows, from 1

    Routine ShowNextStep();

private:
    void OnCreated() override;
    void OnTap() { _tap = true; }

    bool _tap = false;
    int _currentStep = 0;
};
