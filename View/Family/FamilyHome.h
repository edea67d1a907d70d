#pragma once

#include "View/Family/FamilyCharacterRenderer.h"

// The family's photo beside the Play button.
class FamilyBtnController : public Component {
private:
    void OnClick();
};

// After a level: whoever got what they wished for looks in from above.
class FamilyQuestOverlayController : public Component {
public:
    Ref<SceneObject> startPosition, endPosition;
    Ref<FamilyCharacterRenderer> overlayRenderer;

private:
    void OnStarted() override { StartRoutine(StartAnimation()); }
    Routine StartAnimation();
};
