#pragma once

#include "View/Common/ButtonAl.h"

class SolitaireUIExtensions {
public:
    static void SetButtonState(AtlasImage& image, bool enabled) {
        image.SetSprite(enabled ? "btn_default_normal" : "btn_default_disabled");
    }

    // A disabled main button is dark, and so is the cloth behind its title (Label::backing).
    static void SetMainButtonState(AtlasImage& image, Label& title, bool enabled) {
        image.SetSprite(enabled ? "btn_green_large" : "btn_disabled_large");
        title.backing = enabled ? Colour{0, 0, 0, 0} : Colour::Of("#4A3B66");
    }
    static void SetMainButtonState(ButtonAl& button, bool enabled) { SetMainButtonState(*button.backgroundImage, *button.Title, enabled); }
};
