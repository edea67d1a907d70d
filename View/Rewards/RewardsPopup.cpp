#include "View/Rewards/RewardsPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/SpeedUp.h"
#include "Services/Audio/AudioManager.h"
#include "View/Collection/CollectionPuzzlePieceRewardsPopup.h"

COMPONENT(RewardsPopup, Popup, RewardsHolder, claimButton, titleLabel, OnClaim)

namespace {
// The scale and the number of columns with which all cells fit into the popup.
struct Fit {
    float scale;
    int columns;
};
Fit FitFor(size_t shown) { return shown <= 12 ? Fit{1, 3} : shown <= 15 ? Fit{0.8f, 4} : Fit{0.6f, 5}; }
}  // namespace

Ref<RewardsPopup> RewardsPopup::Show(const Rewards& rewards, Ref<RewardHeader> header, How how) {
    auto popup = FromTemplate<RewardsPopup>("UI/Popup/RewardsPopup");
    popup->_header = header;
    if (header)
        popup->_held = header->HoldBack(rewards);
    popup->_flyToPlayButton = how.flyToPlayButton;
    popup->titleLabel->Object().SetActive(!how.term.empty());
    popup->titleLabel->SetTerm(how.term);
    popup->claimButton->SetActive(false);
    Guard("showing rewards", [&] {
        popup->_rewardRenderers = RewardRenderer::MakeAll(rewards, popup->RewardsHolder->Object());
        for (auto& cell : popup->_rewardRenderers)
            cell->PrepareForAnimation();
    });
    auto fit = FitFor(popup->_rewardRenderers.size());
    popup->RewardsHolder->Object().SetLocalScale(fit.scale);
    popup->RewardsHolder->constraintCount = fit.columns;
    if (how.animate && !how.term.empty())
        popup->titleLabel->PlayAnimation();
    popup->StartRoutine(popup->StartAnimations());
    return popup;
}

Routine RewardsPopup::StartAnimations() {
    Finally ready([this] {
        if (claimButton)
            claimButton->SetActive(true);
    });
    for (auto& cell : std::vector(_rewardRenderers)) {
        co_await WaitForSecondsWithSpeed(0.2);
        co_await Guard("the appearance of a reward", cell->StartAnimation());
    }
}

void RewardsPopup::OnClaim() {
    AudioManager::Instance().PlaySfx("claim_reward");
    if (_header)
        Guard("collecting rewards", [&] { _header->Collect(_rewardRenderers, std::move(_held), _flyToPlayButton); });
    Close();
}

void RewardsPopup::OnClose() {
    if (!PopupManager::Instance().IsRemovingAll())
        OpenPacks();
}

// Opens the album packs among the gifts in another popup, and moves their cells there. Packs from a chest have no cell.
void RewardsPopup::OpenPacks() {
    Rewards packs;
    std::vector<Ref<RewardRenderer>> cells;
    for (auto& cell : _rewardRenderers)
        if (cell)
            for (auto& pack : Reward::FindOpenedPacks({cell->Reward})) {
                packs.push_back(pack);
                cells.push_back(cell->Reward.ClaimedCollectionPieces.empty() ? Ref<RewardRenderer>() : cell);
            }
    if (!packs.empty())
        CollectionPuzzlePieceRewardsPopup::Show(packs, cells);
}
