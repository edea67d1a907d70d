#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/VideoAdImageController.h"

class RewardHeader;

// A few free coins a day, in the shop; the later ones for a video.
class DailyCoinRenderer : public Component {
public:
    Ref<Label> coinLabel, timerLabel;
    Ref<SceneObject> claimButton, timer;
    Ref<VideoAdImageController> videoAdIcon;

    void Initialize(Ref<RewardHeader> header);  // where the coins fly to

private:
    void Refresh();
    void OnClaimClicked();
    static Routine Claim(Ref<RewardHeader> header);

    Ref<RewardHeader> _header;
};
