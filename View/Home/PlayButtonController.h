#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Text/Label.h"

// The large button of the home screen. Shows which level comes next, and how hard it is.
class PlayButtonController : public Component {
public:
    Ref<AtlasImage> difficultyOutline;
    Ref<Label> levelLabel, difficultyLabel;
    Ref<SceneObject> flyingTransform;  // where rewards land

    void UpdateButtonView();
    void OnPlayButtonClicked();
    Vector3 FlyingPosition() const { return flyingTransform->Position(); }

private:
    void OnStarted() override;
};
