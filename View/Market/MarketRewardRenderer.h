#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Features/Market/Market.h"
#include "View/Common/ButtonAl.h"

// An item of the market with its price and the number that is left. Drawn as a stall.
class MarketRewardRenderer : public Component {
public:
    Ref<ButtonAl> button;
    Ref<SceneObject> rewardHolder, grpCoins, holderSold;
    Ref<Label> lblAvailable, lblPrice;
    Ref<AtlasImage> imgTend;

    void SetReward(const MarketReward& marketReward, std::string_view tendColor);
    void Refresh();  // call it after a purchase; closes the shutter if the item is sold out

private:
    void ShowAvailable();
    void OnClick();

    MarketReward _marketReward;
};
