#pragma once

#include "Engine/Text/Label.h"

// Numbered messages inside an event's popup, each until it is tapped away.
class LiveEventTutorialComponent : public Component {
public:
    Ref<SceneObject> step1, step1Holder;  // the box, and what of it grows
    Ref<Label> message, step1TapToContinue;
    std::string localizationKeyPrefix;  // a number follows, from 1

    Routine ShowNextStep();

private:
    void OnCreated() override;
    void OnTap() { _tap = true; }

    bool _tap = false;
    int _currentStep = 0;
};
