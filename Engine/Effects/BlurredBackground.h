#pragma once

#include "Engine/Effects/Screenshot.h"
#include "Engine/Images/RawImage.h"

// Shows a blurred screenshot in rawBackground. Takes the screenshot immediately, while UIFullscreenBlur waits for the end of the frame.
class BlurredBackground : public Component {
public:
    Ref<RawImage> rawBackground;

    void Show();
    void Hide();

private:
    void OnCreated() override { Hide(); }

    Screenshot _screenshot;
};
