#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Features/Market/Market.h"
#include "View/Common/ButtonAl.h"

// A stall of the market, with one item, how many of it are left, and its price.
class MarketRewardRenderer : public Component {
public:
    Ref<ButtonAl> button;
    Ref<SceneObject> rewardHolder, grpCoins, holderSold;
    Ref<Label> lblAvailable, lblPrice;
    Ref<AtlasImage> imgTend;

    void SetReward(const MarketReward& marketReward, std::string_view tendColor);
    void Refresh();  // after a purchase: closes the shutter if nothing is left

private:
    void ShowAvailable();
    void OnClick();

    MarketReward _marketReward;
};
