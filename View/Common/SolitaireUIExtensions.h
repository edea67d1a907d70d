#pragma once

#include "Engine/Images/AtlasImage.h"

class SolitaireUIExtensions {
public:
    static void SetButtonState(AtlasImage& image, bool enabled) {
        image.SetSprite(enabled ? "btn_default_normal" : "btn_default_disabled");
    }
};
