#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"

#include <functional>

// A switch in the pause menu. It slides in from the left edge of the screen.
class PauseLevelButtonRenderer : public Component {
public:
    Ref<SceneObject> offTransform;  // covers the icon while the switch is off

    void Initialize(std::function<bool()> isOn, std::function<void(bool)> changeValue);
    void StartShowAnimation(float delay);
    Tween HideAnimation();

private:
    void OnClick();

    std::function<bool()> _isOnDelegate;
    std::function<void(bool)> _changeValueDelegate;
    Vector3 _shownPosition;
};
