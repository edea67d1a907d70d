#include "Features/Daily/DailyBonusModel.h"
#include "Features/Daily/DailyCoinsModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

static bool TakeGift(Guest& guest) {
    auto& bonus = DailyBonusModel::Instance();
    if (!bonus.CanClaim())
        return false;
    auto claim = bonus.Claim();
    guest.Receive(claim.DayRewards);
    guest.Receive(claim.MilestoneRewards);
    return true;
}

static bool TakeCoins(Guest& guest) {
    auto& coins = DailyCoinsModel::Instance();
    if (!coins.IsEnabled() || !coins.CanClaim() || (coins.ShouldWatchAd() && !guest.Watches(VideoAdsPlacement::DailyCoins)))
        return false;
    coins.Claim();
    guest.Receive({coins.Reward()});
    return true;
}

VISIT(DailyBonus, TakeGift)
VISIT(DailyCoins, TakeCoins)
PROGRESS(DailyBonus, data.Get<DailyBonus>(), Compose(state.TotalDays, ' ', state.LastClaimTimestamp))
PROGRESS(DailyCoins, data.Get<DailyCoinsState>(), ToJson(state))
