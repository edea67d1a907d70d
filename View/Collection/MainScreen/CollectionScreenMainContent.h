#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"

// The album while it runs: how far it is, what it pays, and all its pictures.
class CollectionScreenMainContent : public Component {
public:
    std::vector<Ref<AtlasImage>> imgHeader;  // the last ones beside the first, for tablets
    Ref<Spool> cards;
    Ref<Label> lblCollectionName, lblTime, lblProgress;
    Ref<Slider> sliderProgress;
    Ref<SceneObject> mainRewardsHolder, mainRewardsChest;

private:
    void OnStarted() override;
    void OnLateUpdate() override;
    void UpdateProgress();
    void UpdateTime();
    void OnCraftCollectionClicked();
    void OnBtnInfoClicked();
    void OnMainRewardChestClicked();

    bool _isStale = false;  // a pack changes the album many times in one frame
};
