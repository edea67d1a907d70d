#pragma once

#include "Engine/Layout/RowLayout.h"
#include "View/Popup/StartLevelPopup/StartLevelActiveRewardRenderer.h"

// A pocket below the start popup with all that comes along for a while. It slides out when there is something in it.
class StartLevelBoostersController : public Component {
public:
    std::vector<Ref<StartLevelActiveRewardRenderer>> activeBoosters;
    Ref<SceneObject> holder;
    Ref<RowLayout> boostersGroup;

private:
    void OnStarted() override;
    bool HasActiveBooster() const;
    void CheckIfActive();
    Routine Enter();
};
