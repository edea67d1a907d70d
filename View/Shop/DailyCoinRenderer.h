#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/VideoAdImageController.h"

class RewardHeader;

// A row of the shop with some free coins each day. After the first free coins, the player has to watch a video for more.
class DailyCoinRenderer : public Component {
public:
    Ref<Label> coinLabel, timerLabel;
    Ref<SceneObject> claimButton, timer;
    Ref<VideoAdImageController> videoAdIcon;

    void Initialize(Ref<RewardHeader> header);  // header: where the coins fly

private:
    void Refresh();
    void OnClaimClicked();
    static Routine Claim(Ref<RewardHeader> header);

    Ref<RewardHeader> _header;
};
