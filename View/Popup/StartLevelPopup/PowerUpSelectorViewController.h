#pragma once

#include "Engine/Effects/ColourEffect.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Data/RewardType.h"

struct PowerUpItem;

// A power-up in StartLevelPopup. Shows whether it is selected, how many the player has, or that it is locked.
class PowerUpSelectorViewController : public Component {
public:
    RewardType deckCardType = RewardType::None;
    Ref<AtlasImage> btnIcon, powerUpImage, checkImage, amountBackground;
    Ref<ColourEffect> imgEffect;  // grey while it is locked
    Ref<SceneObject> imgLock, plusSign, unlimitedHolder;
    Ref<Label> timeRemaining, amountLabel;

    bool IsSelected() const { return _selected; }  // by the player; a power-up with unlimited use is used in any case
    void ForceSelect();  // selects the power-up if the player has any
    void UpdateView();

private:
    void OnCreated() override;
    void OnUpdate() override;
    void OnClick();
    PowerUpItem* Item() const;
    bool IsUnlimited() const;

    bool _selected = false;
};
