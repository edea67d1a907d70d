#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "Records/Competitions/KittyEventMessages.h"

// One of the team's chests: still to reach, to be opened, or emptied.
class KittyEventTeamRewardRenderer : public Component {
public:
    int32_t rewardIndex = 0;
    Ref<AtlasImage> chestImage;
    Ref<SceneObject> btnOpen, pointsHolder, checkImage;
    Ref<Label> pointsLabel;

    void Refresh();
    void OnPointsUpdated();  // pops if it can be opened now

private:
    void OnUpdate() override;
    const KittyTeamReward* FindReward() const;
    void OnClick();
};
