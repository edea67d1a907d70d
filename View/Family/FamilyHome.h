#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/Template.h"

// The family's photo beside the Play button.
class FamilyBtnController : public Component {
private:
    void OnClick();
};

// After a level: whoever got what they wished for looks in from above.
class FamilyQuestOverlayController : public Component {
public:
    Ref<SceneObject> startPosition, endPosition;
    TemplateRef overlayRenderer;

private:
    void OnStarted() override { StartRoutine(StartAnimation()); }
    Routine StartAnimation();
};
