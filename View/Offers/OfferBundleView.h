#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Records/Rewards/Reward.h"
#include "View/Common/ButtonAl.h"

class RewardRenderer;

// A bundle of gifts that are sold together: the best gift at the top, the others below it, and the button to buy them. Everything is hidden
// until the Show functions reveal it, one part after the other.
class OfferBundleView : public Component {
public:
    Ref<AtlasImage> rewardsListContainer, importantRewardBackground;
    Ref<SceneObject> importantRewardContainer;
    Ref<ButtonAl> button;

    void SetRewards(const Rewards& rewards);  // the best reward must be the last one
    Routine ShowButton();
    Routine ShowList();
    Routine ShowRewards();

private:
    std::vector<Ref<RewardRenderer>> _listedCells;
    float _buttonScale = 1;
};
