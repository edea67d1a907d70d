#include "Features/BattlePass/BattlePassModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

// Collects one gift of the Season Pass.
static bool ClaimNextGift(SimulatedPlayer& player) {
    auto& pass = BattlePassModel::Instance();
    auto lastSeasonsGifts = pass.ClaimLastSeasonsRewards();
    if (!lastSeasonsGifts.empty()) {
        player.Receive(lastSeasonsGifts);
        return true;
    }
    if (!pass.IsActive())
        return false;

    pass.AutoClaimAndSave();  // reaches all steps for which the player has enough points, but leaves their gifts to be collected

    for (int step = 0; step < pass.CurrentRewardIndex(); ++step) {
        if (auto gift = pass.ClaimFreeReward(step)) {
            player.Receive("gift of the pass", pass.Pass()->id, step, {*gift});
            return true;
        }
        if (auto gift = pass.ClaimPremiumReward(step)) {
            player.Receive("paid gift of the pass", pass.Pass()->id, step, {*gift});
            return true;
        }
    }
    return false;
}

VISIT(BattlePass, ClaimNextGift)
// Compares the collected gifts and not the points, because the sync after a login may move the player to the next step.
PROGRESS(BattlePass, data.Get<std::optional<BattlePass>>(),
         Compose(state.bought, ' ', ToJson(state.battlePassProgress.claimedFreeRewards),
                 ToJson(state.battlePassProgress.claimedPremiumRewards)))
