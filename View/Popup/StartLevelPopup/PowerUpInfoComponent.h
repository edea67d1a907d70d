#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "GameMechanics/Data/RewardType.h"

// The explanation of one power-up. It slides in after animDelay. If the player hasn't unlocked the power-up yet, the explanation is dark
// and has a lock.
class PowerUpInfoComponent : public Component {
public:
    RewardType powerUpRewardType = RewardType::None;
    Colour tintColor{0.45f, 0.42f, 0.55f, 1};
    Ref<AtlasImage> imgLock;
    Ref<SceneObject> contentHolder;
    Ref<CanvasGroup> canvasGroup;
    Vector2 animDiff{0, -120};  // the animation starts at this distance from the final position
    float animDelay = 0;

private:
    void OnStarted() override;
    void ShowLock();
};
