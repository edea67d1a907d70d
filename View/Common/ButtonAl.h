#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Input/Input.h"
#include "Engine/Text/Label.h"

// The game's button: it gives way under the finger, clicks and ticks.
class ButtonAl : public Button {
public:
    bool scaleOnClick = true;
    Vector3 scaleTo{0.97f, 0.97f, 0.97f};
    Ref<SceneObject> scaleTarget;  // none: the button itself
    float scaleDuration = 0.2f;
    Ref<AtlasImage> backgroundImage;
    std::string soundClick = "default_button";
    bool vibrate = true;
    Ref<Label> Title;

private:
    void OnPress(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;
    void OnClick(const Touch& touch) override;
    void OnDestroyed() override;
    Ref<SceneObject> Scaled() const { return scaleTarget ? scaleTarget : Ref<SceneObject>(Object()); }
};

// Holds a button that comes and goes as a whole.
class ButtonWithHolder : public Component {
public:
    Ref<ButtonAl> mainButton;
};

// A tab that shows whether it is chosen.
class TabButton : public Component {
public:
    Ref<AtlasImage> myImage;
    std::string normalStateSprite, selectedStateSprite;
    void Select() { myImage->SetSprite(selectedStateSprite); }
    void Deselect() { myImage->SetSprite(normalStateSprite); }
};

class SolitaireUIExtensions {
public:
    static void SetButtonState(AtlasImage& image, bool enabled) {
        image.SetSprite(enabled ? "btn_default_normal" : "btn_default_disabled");
    }
};
