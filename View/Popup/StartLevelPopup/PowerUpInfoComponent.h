#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "GameMechanics/Data/RewardType.h"

// One power-up among those that are explained. It comes in after its delay, dark and with a lock if the player has yet to
// get it.
class PowerUpInfoComponent : public Component {
public:
    RewardType powerUpRewardType = RewardType::None;
    Colour tintColor{0.45f, 0.42f, 0.55f, 1};
    Ref<AtlasImage> imgLock;
    Ref<SceneObject> contentHolder;
    Ref<CanvasGroup> canvasGroup;
    Vector2 animDiff{0, -120};  // where it comes from
    float animDelay = 0;

private:
    void OnStarted() override;
    void ShowLock();
};
