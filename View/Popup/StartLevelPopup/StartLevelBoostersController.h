#pragma once

#include "Engine/Layout/RowLayout.h"
#include "View/Popup/StartLevelPopup/StartLevelActiveRewardRenderer.h"

// A pocket below the start popup with all that comes along for a while. It slides out when there is something in it.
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
