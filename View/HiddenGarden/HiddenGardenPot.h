#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

// What a bed brings: named, ready to collect, or collected.
class HiddenGardenPotRenderer : public Component {
public:
    Ref<AtlasImage> potImage;
    Ref<Label> lblStage;
    Ref<SceneObject> stageHolder, btnClaim, imgCheck;

    void SetStage(int32_t stage);
    Routine OnComplete();  // its bed has just been done

private:
    void ShowState();
    void OnClick();
    void Claim();

    int32_t _stage = 0;
};
