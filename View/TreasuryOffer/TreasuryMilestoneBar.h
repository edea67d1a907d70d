#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Slider.h"
#include "Features/TreasuryOffer/CardTreasuryOffer.h"
#include "View/Rewards/CollectingEffectController.h"

// The progress bar of the Thimble Trail. From each gift that the player takes, thimbles fly to this bar. When it is full, another gift
// flies out. The player already has all of these; the bar only animates them, in the same order.
class TreasuryMilestoneBar : public ItemDisplayer {
public:
    Ref<Slider> slider;
    Ref<Label> pointsLabel;
    Ref<SceneObject> milestoneRewardHolder;  // shows a single gift
    Ref<AtlasImage> chestImage;              // shown for several gifts
    Ref<CollectingEffectController> collectingEffect;
    Ref<SceneObject> flyingHolder;  // parent of the gifts that fly out of the bar

    void Initialize(const CardTreasuryOffer& offer);
    void Collect(int points, Vector3 from);
    bool IsIdle() const { return HeldBack() == 0 && !_animation.IsRunning(); }

private:
    void AddItem(int64_t points) override;
    Routine AnimateNewPoints();
    Routine Fill(int from, int to, int needed);
    void UpdateProgressValue(int points, int needed);
    void UpdateRewardHolder();
    void FlyMilestone(const MiniGameMilestone& milestone);
    void OnMilestoneChestClicked();
    void OnProgressClicked();

    CardTreasuryOffer _shown;
    std::vector<int> _pendingPoints;  // thimbles that the bar doesn't show yet, one entry for each gift
    RunningRoutine _animation;
};
