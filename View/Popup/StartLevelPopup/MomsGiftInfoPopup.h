#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "View/Level/Popup/LevelPopupSkinController.h"
#include "View/Popup/Popup.h"

// Shows what Mom's Gift brings after one, two and more wins in a row. Afterwards the start popup opens again.
class MomsGiftInfoPopup : public Popup {
public:
    std::vector<Ref<SceneObject>> checkImages;  // one for each step; only that of the current step is visible
    std::vector<Ref<AtlasImage>> balloons;  // in the steps that bring one
    Ref<LevelPopupSkinController> skinController;
    Ref<AtlasImage> tier2Img, tier3Img;

    static Ref<MomsGiftInfoPopup> Show(const std::vector<RewardType>& selectedPowerUps);

private:
    void Initialize(const std::vector<RewardType>& selectedPowerUps);
    void GoBack();

    std::vector<RewardType> _selectedPowerUps;
};
