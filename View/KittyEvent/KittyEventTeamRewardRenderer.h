#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "Records/Competitions/KittyEventMessages.h"

// One of the team's chests: not reached yet, ready to be opened, or already opened.
class KittyEventTeamRewardRenderer : public Component {
public:
    int32_t rewardIndex = 0;
    Ref<AtlasImage> chestImage;
    Ref<SceneObject> btnOpen, pointsHolder, checkImage;
    Ref<Label> pointsLabel;

    void Refresh();
    void OnPointsUpdated();  // animates the button if the chest can be opened now

private:
    void OnUpdate() override;
    const KittyTeamReward* FindReward() const;
    void OnClick();
};
