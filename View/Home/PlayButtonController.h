#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Input/Button.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Text/Label.h"

// The large button of the home screen. Shows which level comes next, and how hard it is. Remembers a tap that comes while touches are
// disabled, because players who know the game tap it as soon as they see it.
class PlayButtonController : public Component {
public:
    Ref<Button> button;
    Ref<AtlasImage> difficultyOutline;
    Ref<Label> levelLabel, difficultyLabel;
    Ref<SceneObject> flyingTransform;  // where rewards land

    void UpdateButtonView();
    void OnPlayButtonClicked();
    // Opens the next level if the button was tapped while touches were disabled. Forgets that tap if a popup has opened since then, if the
    // button can't be reached any more, or if it now shows another level.
    void HandleEarlyTap();
    Vector3 FlyingPosition() const { return flyingTransform->Position(); }

private:
    void OnStarted() override;

    std::string _tappedLabel;  // text of levelLabel at an early tap; empty if there was none
};
