#pragma once

#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/RewardHeader.h"

struct PiggyBankLevel;

// Shows the coins of a piggy bank that the player has bought. The player already has the coins; at the end they fly to the counter in
// `header`.
class PiggyBankRewardPopup : public Popup {
public:
    Ref<FancyTitle> title;
    Ref<AtlasImage> piggyBankImage;
    Ref<SceneObject> particleHolder, celebrateVfx;  // the light behind the piggy bank, and the particles that fly out of it
    Ref<SceneObject> parentRewardHolder;
    Ref<Label> coinReward, lblClaim;

    // Every popup that sells piggy banks calls this after a purchase. If several do, only the first call opens a popup.
    static Ref<PiggyBankRewardPopup> Show(const PiggyBankLevel& level, Ref<RewardHeader> header);

private:
    void OnStart() override { StartRoutine(Celebrate()); }
    Routine Celebrate();
    void OnBackgroundClicked();

    Ref<RewardHeader> _header;
    HeldGifts _heldGifts;
    int32_t _coins = 0;
    bool _canClose = false;
};
