#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "View/Level/Popup/LevelPopupSkinController.h"
#include "View/Popup/Popup.h"

// Explains Mom's Gift, a bonus for levels won in a row: what it brings after one, two and more wins. Afterwards StartLevelPopup opens
// again.
class MomsGiftInfoPopup : public Popup {
public:
    std::vector<Ref<SceneObject>> checkImages;  // one for each number of wins; only that of the current number is visible
    std::vector<Ref<AtlasImage>> balloons;  // show the balloon that the gift contains, or the zeppelin while SuperCopter is active
    Ref<LevelPopupSkinController> skinController;
    Ref<AtlasImage> tier2Img, tier3Img;

    static Ref<MomsGiftInfoPopup> Show(const std::vector<RewardType>& selectedPowerUps);

private:
    void Initialize(const std::vector<RewardType>& selectedPowerUps);
    void GoBack();

    std::vector<RewardType> _selectedPowerUps;
};
