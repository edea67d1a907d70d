#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Templates/Template.h"
#include "Features/CardsMastery/CardsMasteryModel.h"
#include "View/CardsMastery/CardsMasteryPopups.h"
#include "View/Home/HomeStep.h"
#include "View/LiveEvents/EventIcon.h"
#include "View/Rewards/RewardHeader.h"

// The icon on the home screen for the event Favorite Color: its card, the progress to the next gift, and that gift. Points and gifts are
// credited before their animations. `_shown` is the state that the icon shows until the animations have caught up.
class CardsMasteryView : public EventIcon {
public:
    Ref<Slider> progressBar;
    Ref<Label> progressLabel;
    Ref<SceneObject> rewardHolder;
    Ref<CardMasteryMilestoneRenderer> cardImage;
    TemplateRef pointsTemplate, multiplierTemplate;  // templates of the flying points and the flying multiplier

    // Animates new points and gifts. Introduces the event if the player hasn't seen it yet.
    Routine HomeScreenFlow(Ref<HomeScreenController> home);

private:
    void OnCreated() override;
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return false; }
    void OnClick() override;

    void ShowProgress(int points, int needed);
    void ShowNextReward();
    Routine ShowIcon();
    Routine ShowPoints();
    Routine AnimateMultiplier(Ref<SceneObject> badge);
    Routine AnimateProgress(int from, int to, int needed);
    Routine ShowGift(Ref<HomeScreenController> home, Reward gift, HeldGifts held);
    Routine AnimateNewPoints(Ref<HomeScreenController> home, std::vector<HeldGifts> held);

    std::optional<CardMastery> _shown;
    CardsMasteryModel::News _news;
    Ref<RewardRenderer> _rewardRenderer;
    bool _isAnimating = false;
};
