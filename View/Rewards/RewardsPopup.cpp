#include "View/Rewards/RewardsPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/SpeedUp.h"
#include "Services/Audio/AudioManager.h"
#include "View/Collection/CollectionPuzzlePieceRewardsPopup.h"

COMPONENT(RewardsPopup, Popup, RewardsHolder, claimButton, titleLabel, OnClaim)

namespace {
struct CellLayout {
    float scale;
    int columns;
};

// Returns the layout with which all cells fit into the popup.
CellLayout ChooseLayout(size_t cellCount) {
    if (cellCount <= 12)
        return {1, 3};
    if (cellCount <= 15)
        return {0.8f, 4};
    return {0.6f, 5};
}
}  // namespace

// Shows gifts that the player already owns, one after the other. The counters of `header` leave them out until they fly there.
Ref<RewardsPopup> RewardsPopup::Show(const Rewards& rewards, Ref<RewardHeader> header, Options options) {
    auto popup = FromTemplate<RewardsPopup>("UI/Popup/RewardsPopup");
    popup->_header = header;
    if (header)
        popup->_heldGifts = header->HoldBack(rewards);
    popup->_flyToPlayButton = options.flyToPlayButton;

    bool hasTitle = !options.term.empty();
    popup->titleLabel->Object().SetActive(hasTitle);
    popup->titleLabel->SetTerm(options.term);
    popup->claimButton->SetActive(false);

    Guard("showing rewards", [&] {
        popup->_rewardRenderers = RewardRenderer::MakeAll(rewards, popup->RewardsHolder->Object());
        for (auto& cell : popup->_rewardRenderers)
            cell->PrepareForAnimation();
    });
    auto layout = ChooseLayout(popup->_rewardRenderers.size());
    popup->RewardsHolder->Object().SetLocalScale(layout.scale);
    popup->RewardsHolder->constraintCount = layout.columns;

    bool animatesTitle = hasTitle && options.animate;
    if (animatesTitle)
        popup->titleLabel->PlayAnimation();
    popup->StartRoutine(popup->StartAnimations());
    return popup;
}

// Shows the gifts one after the other, then the button "Collect", even if an animation fails.
Routine RewardsPopup::StartAnimations() {
    Finally showClaimButton([this] {
        if (claimButton)
            claimButton->SetActive(true);
    });

    for (auto& cell : std::vector(_rewardRenderers)) {
        co_await WaitForSecondsWithSpeed(0.2);
        co_await Guard("the appearance of a reward", cell->StartAnimation());
    }
}

// The player has tapped "Collect": lets the gifts fly to their counters, and closes the popup.
void RewardsPopup::OnClaim() {
    AudioManager::Instance().PlaySfx("claim_reward");
    if (_header)
        Guard("collecting rewards", [&] { _header->Collect(_rewardRenderers, std::move(_heldGifts), _flyToPlayButton); });
    Close();
}

// If only this popup is closing, opens the album packs among the gifts.
void RewardsPopup::OnClose() {
    if (!PopupManager::Instance().IsRemovingAll())
        OpenPacks();
}

// Opens the album packs among the gifts in another popup, and moves their cells there. A pack from a chest has no cell of its own.
void RewardsPopup::OpenPacks() {
    Rewards packs;
    std::vector<Ref<RewardRenderer>> cells;
    for (auto& cell : _rewardRenderers) {
        if (!cell)
            continue;
        bool isFromChest = cell->Reward.ClaimedCollectionPieces.empty();  // only a pack itself contains album pieces
        for (auto& pack : Reward::FindOpenedPacks({cell->Reward})) {
            packs.push_back(pack);
            cells.push_back(isFromChest ? Ref<RewardRenderer>() : cell);
        }
    }
    if (!packs.empty())
        CollectionPuzzlePieceRewardsPopup::Show(packs, cells);
}
