#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"

// The running album: its progress, its rewards and all its pictures.
class CollectionScreenMainContent : public Component {
public:
    std::vector<Ref<AtlasImage>> imgHeader;  // the first one in the middle, the others beside it for the wide screens of tablets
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

    bool _mustRedraw = false;  // the album has changed in this frame; a pack changes it many times, but one redraw is enough
};
