#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "View/Level/LevelPart.h"
#include "View/Level/Mechanics/Goals/LevelGoalRenderer.h"
#include "View/Rewards/CollectingEffectController.h"

// The goals above the table: what is left to clear in this level.
class LevelGoalViewController : public LevelPart {
public:
    Ref<CustomGridLayoutGroup> goalsGrid;
    Ref<SceneObject> title;  // hidden in a bonus level
    Ref<CollectingEffectController> coinEffect;  // in a bonus level, lets the earned coins fly to the goal

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnClick();  // for testers: reports that something is wrong with this level, if the server allows such reports

private:
    Ref<LevelViewController> _levelViewController;
    std::vector<Ref<LevelGoalRenderer>> _levelGoalRenderers;
};
