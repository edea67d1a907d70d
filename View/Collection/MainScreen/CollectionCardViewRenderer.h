#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "View/Collection/CollectionCardView.h"

// A picture of the album with its name, its gift and the number of found pieces. Its data is the picture's id.
class CollectionCardViewRenderer : public SpoolRenderer {
public:
    Ref<CollectionCardView> myView;
    Ref<SceneObject> rewardHolder, imgCheck, imgNew;
    Ref<Slider> progressSlider;
    Ref<Label> lblProgress, lblName;

private:
    void OnDataChanged() override;
    void OnImageClicked();

    int32_t _shownReward = 0;  // id of the picture whose gift is shown
};
