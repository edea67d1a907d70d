#include "Features/BattlePass/BattlePassModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

static bool Collect(SimulatedPlayer& player) {
    auto& pass = BattlePassModel::Instance();
    if (auto gifts = pass.ClaimLastSeasonsRewards(); !gifts.empty()) {
        player.Receive(gifts);
        return true;
    }
    if (!pass.IsActive())
        return false;
    pass.SetShownFirstTime();  // otherwise won levels give no points
    pass.AutoClaimAndSave();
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

VISIT(BattlePass, Collect)
// Compares the collected gifts and not the points, because the sync after a login may move the player to the next step.
PROGRESS(BattlePass, data.Get<std::optional<BattlePass>>(),
         Compose(state.bought, ' ', ToJson(state.battlePassProgress.claimedFreeRewards),
                 ToJson(state.battlePassProgress.claimedPremiumRewards)))
