#pragma once

#include "Engine/Layout/RowLayout.h"
#include "View/Popup/StartLevelPopup/StartLevelActiveRewardRenderer.h"

// Lists the rewards that the player gets in every level for a limited time. Drawn as a pocket, which slides out below StartLevelPopup if
// there are any.
class StartLevelBoostersController : public Component {
public:
    std::vector<Ref<StartLevelActiveRewardRenderer>> activeBoosters;
    Ref<SceneObject> holder;
    Ref<RowLayout> boostersGroup;

    bool HasActiveBooster() const;  // true if the player gets any of them in the next level

private:
    void OnStarted() override;
    void CheckIfActive();
    Routine SlideOut();
};
