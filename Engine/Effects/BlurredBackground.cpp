#include "Engine/Effects/BlurredBackground.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(BlurredBackground, Component, rawBackground, Show, Hide)

void BlurredBackground::Show() {
    if (!rawBackground)
        return;

    rawBackground->SetEnabled(false);
    rawBackground->texture = _screenshot.TakeScreenShotAndBlur();
    rawBackground->SetEnabled(rawBackground->texture != TextureId::None);
}

void BlurredBackground::Hide() {
    if (rawBackground) {
        rawBackground->texture = TextureId::None;
        rawBackground->SetEnabled(false);
    }
    _screenshot.Dispose();
}
