#pragma once

#include "Engine/Effects/MirrorEffect.h"
#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/RewardHeader.h"

// Shows a gift box that jumps forward and waits for a tap. Then RewardsPopup shows the gifts. The player must already have them
// (Reward::Assign).
class OpenRewardBoxPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<AtlasImage> boxImage;
    Ref<MirrorEffect> chestFlip;
    Ref<SceneObject> jumpEndPosition;
    Ref<FancyTitle> rewardLabel;
    Ref<Label> tapToContinue;

    static Ref<OpenRewardBoxPopup> Show(std::string_view spriteName, Ref<RewardHeader> header, const Rewards& rewards,
                                        bool flipHorizontal = false);

private:
    Routine ShowBox();
    void OnTapToContinue();

    Rewards _rewards;
    Ref<RewardHeader> _sourceHeader;
    HeldGifts _heldGifts;
    bool _canClaimRewards = false;
};
