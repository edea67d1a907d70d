#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Model/Competitions/Competition.h"

// Shows the prize for a place: a chest, whose contents can be seen with a tap, or the gift itself.
class CompetitionPrizeView : public Component {
public:
    Ref<AtlasImage> chest;
    std::string chestName = "cup_reward_";  // beginning of the sprite's name; the number of the prize follows
    bool hasOneChest = false;               // chestName is the sprite for all prizes
    Ref<SceneObject> rewardHolder;

    void Show(const CompetitionPrize* prize);  // null: no prize
    std::string ChestSprite(const CompetitionPrize& prize) const;  // returns the sprite of the chest; empty if there is no chest

private:
    void OnClick();

    Rewards _rewards;
};
