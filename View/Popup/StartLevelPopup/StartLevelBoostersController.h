#pragma once

#include "Engine/Layout/RowLayout.h"
#include "View/Popup/StartLevelPopup/StartLevelActiveRewardRenderer.h"

// A pocket below the start popup, with everything that the player gets in every level for a limited time. Slides out if there is anything.
class StartLevelBoostersController : public Component {
public:
    std::vector<Ref<StartLevelActiveRewardRenderer>> activeBoosters;
    Ref<SceneObject> holder;
    Ref<RowLayout> boostersGroup;

    bool HasActiveBooster() const;  // for the next level

private:
    void OnStarted() override;
    void CheckIfActive();
    Routine Enter();
};
