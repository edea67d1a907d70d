#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Input/Button.h"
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

    // While the server is asked for what it does: no clicks, and the loading flower in place of what stands on it.
    void SetWaiting(bool isWaiting);

private:
    void OnCreated() override;
    void OnPress(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;
    void OnClick(const Touch& touch) override;
    void OnDestroyed() override;
    Ref<SceneObject> Scaled() const { return scaleTarget ? scaleTarget : Ref<SceneObject>(Object()); }

    Ref<SceneObject> _flower;  // while it waits
    std::vector<Ref<SceneObject>> _hidden;
    Vector3 _scaleAtRest;  // as the template has it
};
