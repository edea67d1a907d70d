#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Slider.h"
#include "Features/TreasuryOffer/CardTreasuryOffer.h"
#include "View/Rewards/CollectingEffectController.h"

// Thimbles fly here from each gift that is taken, and whenever they are enough, a further gift flies out. The player has it all
// by then: the bar only tells it again, in its own time and in the same order.
class TreasuryMilestoneBar : public ItemDisplayer {
public:
    Ref<Slider> slider;
    Ref<Label> pointsLabel;
    Ref<SceneObject> milestoneRewardHolder;  // shows a single gift
    Ref<AtlasImage> chestImage;              // several
    Ref<CollectingEffectController> collectingEffect;
    Ref<SceneObject> flyingHolder;  // what comes out of it

    void Initialize(const CardTreasuryOffer& offer);
    void Collect(int points, Vector3 from);
    bool IsAtRest() const { return OnItsWay() == 0 && !_catchingUp.IsRunning(); }

private:
    void AddItem(int64_t points) override;
    Routine CatchUp();
    Routine Fill(int from, int to, int needed);
    void UpdateProgressValue(int points, int needed);
    void UpdateRewardHolder();
    void FlyMilestone(const MiniGameMilestone& milestone);
    void OnMilestoneChestClicked();
    void OnProgressClicked();

    CardTreasuryOffer _shown;
    std::vector<int> _arrived;  // thimbles that aren't shown yet, gift by gift
    RunningRoutine _catchingUp;
};
