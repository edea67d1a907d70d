#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

struct BoosterItem;

// Tells the player that a booster was unlocked.
class UnlockBoosterPopup : public Popup {
public:
    Ref<Label> titleLabel, descriptionLabel, packAmount;
    Ref<AtlasImage> iconImage;

    static Ref<UnlockBoosterPopup> Show(const BoosterItem& item);

private:
    void OnClick() { Close(); }
};
