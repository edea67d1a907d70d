#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Input/Button.h"
#include "Engine/Text/Label.h"

// The standard button of the game: it shrinks while it is pressed, plays a sound and vibrates.
class ButtonAl : public Button {
public:
    bool scaleOnClick = true;
    Vector3 scaleTo{0.97f, 0.97f, 0.97f};
    Ref<SceneObject> scaleTarget;  // if empty, the button itself
    float scaleDuration = 0.2f;
    Ref<AtlasImage> backgroundImage;
    std::string soundClick = "default_button";
    bool vibrate = true;
    Ref<Label> Title;

    // For buttons that ask the server for something. While waiting, the button can't be clicked and shows a
    // loading animation instead of its contents.
    void SetWaiting(bool isWaiting);

private:
    void OnCreated() override;
    void OnPress(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;
    void OnClick(const Touch& touch) override;
    void OnDestroyed() override;
    Ref<SceneObject> ScaledObject() const { return scaleTarget ? scaleTarget : Ref<SceneObject>(Object()); }

    Ref<SceneObject> _loadingFlower;  // exists only while waiting
    std::vector<Ref<SceneObject>> _hiddenParts;
    Vector3 _originalScale;  // scale in the template
};
