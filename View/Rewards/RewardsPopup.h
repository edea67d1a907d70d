#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/RewardHeader.h"

// Shows what the player has just been given, one gift after another; at "Collect" each flies to its place.
//
//     for (auto& reward : rewards)
//         reward.Assign(RewardSource::LuckyMail);  // first: the popup credits nothing
//     RewardsPopup::Show(rewards, header);
//
// Packs of album pieces open when it has gone.
class RewardsPopup : public Popup, public IHandleCollectionRewards {
public:
    struct How {
        std::string_view term = "reward_congrats";  // of the title; empty: none
        bool animate = true;                        // the title's letters come in
        bool flyToPlayButton = true;                // what helps in a level; otherwise it goes with the popup
    };
    // Without a header nothing flies.
    static Ref<RewardsPopup> Show(const Rewards& rewards, Ref<RewardHeader> header, How how);
    static Ref<RewardsPopup> Show(const Rewards& rewards, Ref<RewardHeader> header) { return Show(rewards, header, How()); }

    Ref<CustomGridLayoutGroup> RewardsHolder;
    Ref<SceneObject> claimButton;
    Ref<FancyTitle> titleLabel;

    void OnClaim();

private:
    void OnClose() override;
    Routine StartAnimations();
    void OpenPacks();

    Ref<RewardHeader> _header;
    Rewards _rewards;
    std::vector<Ref<RewardRenderer>> _rewardRenderers;
    bool _flyToPlayButton = true;
};
