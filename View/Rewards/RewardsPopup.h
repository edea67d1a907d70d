#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/RewardHeader.h"

// Shows gifts that the player has just got, one after the other. When the player taps "Collect", each gift flies to the counter or button
// for its kind.
//
//     for (auto& reward : rewards)
//         reward.Assign(RewardSource::LuckyMail);  // first: the popup credits nothing
//     RewardsPopup::Show(rewards, header);
//
// After this popup has closed, album packs among the gifts open in another popup.
class RewardsPopup : public Popup, public IHandleCollectionRewards {
public:
    struct Options {
        std::string_view term = "reward_congrats";  // key of the title; empty: no title
        bool animate = true;                        // animates the letters of the title
        bool flyToPlayButton = true;  // lets gifts that help in a level fly to the Play button; if false, they disappear with the popup
    };
    // If header is empty, the gifts don't fly to a counter.
    static Ref<RewardsPopup> Show(const Rewards& rewards, Ref<RewardHeader> header, Options options);
    static Ref<RewardsPopup> Show(const Rewards& rewards, Ref<RewardHeader> header) { return Show(rewards, header, Options()); }

    Ref<CustomGridLayoutGroup> RewardsHolder;
    Ref<SceneObject> claimButton;
    Ref<FancyTitle> titleLabel;

    void OnClaim();

private:
    void OnClose() override;
    Routine StartAnimations();
    void OpenPacks();

    Ref<RewardHeader> _header;
    HeldGifts _heldGifts;
    std::vector<Ref<RewardRenderer>> _rewardRenderers;
    bool _flyToPlayButton = true;
};
