#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

struct BoosterItem;

// A booster has joined the player.
class UnlockBoosterPopup : public Popup {
public:
    Ref<Label> titleLabel, descriptionLabel, packAmount;
    Ref<AtlasImage> iconImage;

    // What follows once the player has seen it, such as its flight to where boosters are kept.
    static Ref<UnlockBoosterPopup> Show(const BoosterItem& item, Callback<> onClosed);

private:
    void OnClick();

    Callback<> _onClosed;
};
