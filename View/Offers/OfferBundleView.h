#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Records/Rewards/Reward.h"
#include "View/Common/ButtonAl.h"

class RewardRenderer;

// What is sold as one: the best gift on top, the others below it, and the button to have them. All of it is hidden until it is
// shown, one after the other.
class OfferBundleView : public Component {
public:
    Ref<AtlasImage> rewardsListContainer, importantRewardBackground;
    Ref<SceneObject> importantRewardContainer;
    Ref<ButtonAl> button;

    void SetRewards(const Rewards& rewards);  // the best one last
    Routine ShowButton();
    Routine ShowList();
    Routine ShowRewards();

private:
    std::vector<Ref<RewardRenderer>> _listed;
    float _buttonScale = 1;
};
