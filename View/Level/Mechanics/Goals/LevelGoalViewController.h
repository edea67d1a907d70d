#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "View/Level/LevelPart.h"
#include "View/Level/Mechanics/Goals/LevelGoalRenderer.h"
#include "View/Rewards/CollectingEffectController.h"

// Above the table: what is left to clear in this level.
class LevelGoalViewController : public LevelPart {
public:
    Ref<CustomGridLayoutGroup> goalsGrid;
    Ref<SceneObject> title;                       // a bonus level has none
    Ref<CollectingEffectController> coinEffect;  // which brings its coins here

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    void OnClick();  // for testers, when the server allows it: something is wrong with this level

private:
    Ref<LevelViewController> _levelViewController;
    std::vector<Ref<LevelGoalRenderer>> _levelGoalRenderers;
};
