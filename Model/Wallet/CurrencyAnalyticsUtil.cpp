#include "Model/Wallet/CurrencyAnalyticsUtil.h"

#include "Model/Wallet/BonusRewardsModel.h"
#include "Model/Wallet/WalletData.h"
#include "Records/Rewards/RewardSource.h"
#include "Settings/Economy/EconomySettings.h"
#include "Utility/Log.h"

void CurrencyAnalyticsUtil::TrackCurrencyChange(const Reward& reward, RewardSource rewardSource) {
    TrackCurrencyChange(reward.RewardType, reward.Amount, reward.Duration, rewardSource);
}

// Logs that the player has got or spent something. Analytics gets two events about it, and only the second one says how much it is worth.
// Keep both as they are, because the programs that evaluate the events depend on them.
void CurrencyAnalyticsUtil::TrackCurrencyChange(RewardType type, int32_t amount, int32_t duration, RewardSource rewardSource) {
    AnalyticsParams params{
        {"RewardType", NameOf(type)}, {"amount", Compose(amount)}, {"duration", Compose(duration)}, {"source", NameOf(rewardSource)}};
    AppendHeaderStats(params);
    AnalyticsTracker::LogEvent("CurrencyChanged", params);

    auto& economy = EconomySettings::Instance();
    int64_t value = economy.GetValueInCost(type, amount, duration);
    params.push_back({"valueInCoins", value});
    params.push_back({"valueInDollar", economy.ConvertCoinsToDollars(value)});
    AnalyticsTracker::LogEvent("InventoryChange", std::move(params));
}

// Adds everything that the player owns to an analytics event. Keep the names and the form of the values, because the programs that evaluate
// the events depend on them.
void CurrencyAnalyticsUtil::AppendHeaderStats(AnalyticsParams& params) {
    if (!UserData::Current)
        return;

    auto& wallet = UserData::Current->Get<WalletData>();
    auto& bonus = BonusRewardsModel::Instance();
    auto add = [&](std::string name, Json value) { params.push_back({"wallet_" + name, std::move(value)}); };
    add("coins", Compose(wallet.Coins.Amount));
    add("extraCards", Compose(wallet.ExtraMoves.Amount));
    add("wildcard", Compose(wallet.WildcardWallet.Amount));
    add("undo", Compose(wallet.UndoWallet.Amount));
    add("lives", Compose(wallet.Lives.Amount));
    add("stars", Compose(wallet.Stars.Amount));
    add("livesUnlimited", IsUnlimited(wallet.Lives.UnlimitedLivesTimestamp));
    add("free_lives", Compose(wallet.FreeLives.size()));
    add("undoUnlimited", wallet.UndoWallet.IsUnlimitedMode());
    add("cardMasteryBonus", bonus.IsActive(RewardType::CardTreasuryMultiplier));
    add("rewardMasteryBonus", bonus.IsActive(RewardType::RewardsMultiplier));
    add("wildcard_unlimited", wallet.WildcardWallet.IsUnlimitedMode());
    add("skip_it", Compose(wallet.VideoAdsWallet.SkipItAmount));
    params.push_back({"black_jack_currency", Compose(wallet.BlackJackWallet.Amount)});
    params.push_back({"lucky_guess_currency", Compose(wallet.LuckyGuessWallet.Amount)});
    params.push_back({"sticky_notes_currency", Compose(wallet.QuestWallet.StickyNotes)});

    for (auto& item : wallet.BoosterWallet.Boosters)
        add(std::string(NameOf(item.RewardType)), Compose(item.Amount));
    for (auto& item : wallet.PowerUpsWallet.PowerUps) {
        add(std::string(NameOf(item.RewardType)), Compose(item.Amount));
        add(Compose(NameOf(item.RewardType), "_unlimited"), item.IsUnlimitedMode());
    }
}
