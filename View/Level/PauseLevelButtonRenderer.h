#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"

#include <functional>

// A switch of the pause menu. It slides in from the edge beside it.
class PauseLevelButtonRenderer : public Component {
public:
    Ref<SceneObject> offTransform;  // lies over the sign while it is off

    void Initialize(std::function<bool()> isOn, std::function<void(bool)> changeValue);
    void StartShowAnimation(float delay);
    Tween HideAnimation();

private:
    void OnClick();

    std::function<bool()> _isOnDelegate;
    std::function<void(bool)> _changeValueDelegate;
    Vector3 _place;
};
