#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

// The pot with the gifts for completing a flower bed. Shows the name of the bed until the bed is completed, then a button that collects the
// gifts, then a check mark.
class HiddenGardenPotRenderer : public Component {
public:
    Ref<AtlasImage> potImage;
    Ref<Label> lblStage;
    Ref<SceneObject> stageHolder, btnClaim, imgCheck;

    void SetStage(int32_t stage);
    Routine OnComplete();  // call it when the bed of this pot has just been completed

private:
    void ShowState();
    void OnClick();
    void Claim();

    int32_t _stage = 0;
};
