#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Templates/Template.h"
#include "Features/CardsMastery/CardsMasteryModel.h"
#include "View/CardsMastery/CardsMasteryPopups.h"
#include "View/Home/HomeStep.h"
#include "View/LiveEvents/EventIcon.h"
#include "View/Rewards/RewardRenderer.h"

// The Favorite Color beside the room: its card, the way to the next gift, and that gift. The player has all points and gifts
// before they fly; this remembers what it shows, and catches up.
class CardsMasteryView : public EventIcon {
public:
    Ref<Slider> progressBar;
    Ref<Label> progressLabel;
    Ref<SceneObject> rewardHolder;
    Ref<CardMasteryMilestoneRenderer> cardImage;
    TemplateRef pointsTemplate, multiplierTemplate;  // what flies

    // Points fly in; whoever doesn't know the event yet is told of it.
    Routine HomeScreenFlow(Ref<HomeScreenController> home);

private:
    void OnCreated() override;
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return false; }
    void OnClick() override;

    void ShowProgress(int points, int needed);
    void ShowNextReward();
    Routine Appear();
    Routine ShowPoints();
    Routine Multiply(Ref<SceneObject> badge);
    Routine AnimateProgress(int from, int to, int needed);
    Routine ShowGift(Ref<HomeScreenController> home, Reward gift);
    Routine WalkOn(Ref<HomeScreenController> home);

    std::optional<CardMastery> _shown;
    CardsMasteryModel::News _news;
    Ref<RewardRenderer> _rewardRenderer;
    bool _isAnimating = false;
};
