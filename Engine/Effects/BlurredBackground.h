#pragma once

#include "Engine/Effects/Screenshot.h"
#include "Engine/Images/RawImage.h"

// Like UIFullscreenBlur, but at once, for a background of its own.
class BlurredBackground : public Component {
public:
    Ref<RawImage> rawBackground;

    void Show();
    void Hide();

private:
    void OnCreated() override { Hide(); }

    Screenshot _screenshot;
};
