#pragma once

#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/RewardHeader.h"

struct PiggyBankLevel;

// A bought pig hands over its coins. They are credited before, and fly into the header at the end.
class PiggyBankRewardPopup : public Popup {
public:
    Ref<FancyTitle> title;
    Ref<AtlasImage> piggyBankImage;
    Ref<SceneObject> particleHolder, celebrateVfx;  // what shines behind the pig, and what flies out of it
    Ref<SceneObject> parentRewardHolder;
    Ref<Label> coinReward, lblClaim;

    // Whoever sells pigs calls it. Several may hear of the same purchase: it is celebrated once.
    static Ref<PiggyBankRewardPopup> Show(const PiggyBankLevel& level, Ref<RewardHeader> header);

private:
    void OnStart() override { StartRoutine(Celebrate()); }
    void OnClose() override;
    Routine Celebrate();
    void OnBackgroundClicked();

    Ref<RewardHeader> _header;
    int32_t _coins = 0;
    bool _canClose = false;
};
