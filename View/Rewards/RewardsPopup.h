#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"
#include "View/Rewards/RewardHeader.h"

// Shows gifts that the player has just got, one after the other. When the player taps "Collect", each flies to its place.
//
//     for (auto& reward : rewards)
//         reward.Assign(RewardSource::LuckyMail);  // first: the popup credits nothing
//     RewardsPopup::Show(rewards, header);
//
// When it has closed, album packs open in a popup of their own.
class RewardsPopup : public Popup, public IHandleCollectionRewards {
public:
    struct How {
        std::string_view term = "reward_congrats";  // of the title; empty: no title
        bool animate = true;                        // animates the letters of the title
        bool flyToPlayButton = true;  // lets what helps in a level fly to the Play button; otherwise it disappears with the popup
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
