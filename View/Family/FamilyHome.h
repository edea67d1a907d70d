#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/Template.h"

// The button beside Play that opens the popup of the family. Shows a photo of the family.
class FamilyBtnController : public Component {
private:
    void OnClick();
};

// After a level, shows each member of the family whose quest was completed: the member's card slides in from above and back.
class FamilyQuestOverlayController : public Component {
public:
    Ref<SceneObject> startPosition, endPosition;
    TemplateRef overlayRenderer;

private:
    void OnStarted() override { StartRoutine(StartAnimation()); }
    Routine StartAnimation();
};
