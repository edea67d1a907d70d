#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Model/Competitions/Competition.h"

// What a place wins: its chest, and a tap tells what is in it. Without a chest the gift itself.
class CompetitionPrizeView : public Component {
public:
    Ref<AtlasImage> chest;
    std::string chestName = "cup_reward_";  // the prize's number follows
    bool hasOneChest = false;               // for all prizes, without a number
    Ref<SceneObject> rewardHolder;

    void Show(const CompetitionPrize* prize);  // null: none
    std::string ChestOf(const CompetitionPrize& prize) const;  // its sprite; empty: it has none

private:
    void OnClick();

    Rewards _rewards;
};
