#include "Features/Daily/DailyBonusModel.h"
#include "Features/Daily/DailyCoinsModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

static bool ClaimBonus(SimulatedPlayer& player) {
    auto& bonus = DailyBonusModel::Instance();
    if (!bonus.CanClaim())
        return false;

    auto claim = bonus.Claim();
    player.Receive(claim.DayRewards);
    player.Receive(claim.MilestoneRewards);
    return true;
}

static bool ClaimCoins(SimulatedPlayer& player) {
    auto& coins = DailyCoinsModel::Instance();
    if (!coins.IsEnabled() || !coins.CanClaim())
        return false;
    if (coins.ShouldWatchAd() && !player.TryToWatch(VideoAdsPlacement::DailyCoins))
        return false;

    coins.Claim();
    player.Receive({coins.Reward()});  // only reports the coins, which Claim() has given
    return true;
}

VISIT(DailyBonus, ClaimBonus)
VISIT(DailyCoins, ClaimCoins)
PROGRESS(DailyBonus, data.Get<DailyBonus>(), Compose(state.TotalDays, ' ', state.LastClaimTimestamp))
PROGRESS(DailyCoins, data.Get<DailyCoinsState>(), ToJson(state))
