#pragma once

#include "Engine/Images/AtlasImage.h"

// Animates Tansy, the guide: she breathes, blinks, and moves her mouth while she speaks.
class TansyController : public Component {
public:
    Ref<SceneObject> body, head, rightArm;
    Ref<AtlasImage> eyes, mouth;

    void Speak(float seconds);
    void Wave();

private:
    void OnStarted() override;
    Routine Blink();
    Routine MoveMouth(float seconds);

    RunningRoutine _speech;
};
