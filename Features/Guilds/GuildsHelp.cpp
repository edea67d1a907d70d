// Help in the player's guild, and the coins that it brings.

#include "Communication/RestService.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Rewards/AlbumGifts.h"
#include "Model/Save/SaveGameManager.h"
#include "Model/User/UserModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Guilds/GuildRequests.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "Settings/GuildSettings.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

#include <algorithm>

GuildDeal* GuildsData::FindDeal(int64_t messageId) {
    auto found = std::find_if(deals.begin(), deals.end(), [=](auto& deal) { return deal.messageId == messageId; });
    return found != deals.end() ? &*found : nullptr;
}

bool GuildsData::IsSettled(int64_t messageId) const { return std::find(settled.begin(), settled.end(), messageId) != settled.end(); }

// ---- asking for it

int64_t GuildsModel::LastLifeRequestTimestamp() const {
    return std::max(Data<GuildsData>().LastLifeRequestTimestamp, _lifeRequestOnItsWay);
}
int64_t GuildsModel::LastShardRequestTimestamp() const {
    return std::max(Data<GuildsData>().LastShardsRequestTimestamp, _shardRequestOnItsWay);
}
int64_t GuildsModel::NextLifeRequestTimestamp() const {
    return LastLifeRequestTimestamp() + GuildSettings::Instance().donationRequestTimeoutInHours * Millis::Hour;
}
int64_t GuildsModel::NextShardRequestTimestamp() const {
    return LastShardRequestTimestamp() + AlbumGifts::Now().shardDonationTimeoutInHours * Millis::Hour;
}
bool GuildsModel::IsLifeRequestTimeAvailable() const { return GameTime::UtcNowTimestamp() > NextLifeRequestTimestamp(); }
bool GuildsModel::IsShardRequestTimeAvailable() const { return GameTime::UtcNowTimestamp() > NextShardRequestTimestamp(); }
bool GuildsModel::IsReachedMaxFreeLivesForDonationRequest() const {
    return static_cast<int64_t>(WalletModel::Instance().Wallet().FreeLives.size()) > GuildSettings::Instance().maxFreeLivesDonationLimit;
}

void GuildsModel::CreateDonationRequest() { StartRoutine(Ask(false)); }
void GuildsModel::CreateCollectionDonationRequest() { StartRoutine(Ask(true)); }

// Whoever isn't heard may ask again at once. Only the chat's answer makes the waiting time last.
Routine GuildsModel::Ask(bool forShards) {
    int64_t& onItsWay = forShards ? _shardRequestOnItsWay : _lifeRequestOnItsWay;
    int64_t start = onItsWay = GameTime::UtcNowTimestamp();
    int chat = _chat;
    auto known = [&]() -> int64_t& {
        auto& data = Data<GuildsData>();
        return forShards ? data.LastShardsRequestTimestamp : data.LastLifeRequestTimestamp;
    };
    int64_t before = known();
    auto response = co_await ::CreateDonationRequest{.collectionDonation = forShards}.Send();
    if (response && response->donationMessage) {
        known() = start;
        SaveState();
        AnalyticsTracker::LogEvent(forShards ? "CreateCollectionDonationRequest" : "CreateDonationRequest");
        if (chat == _chat)
            OnMessage(*response->donationMessage);
    } else {
        co_await FetchMessages();  // it may have got there all the same
        if (chat == _chat && known() == before)
            OnRequestUnheard.Raise();
    }
    if (onItsWay == start)
        onItsWay = 0;
}

// Gifts wait at the server. They are fetched whenever somebody has helped, also while the game was away.
void GuildsModel::HearOfHelp(const GuildMessage& message) {
    if (!message.IsMine())
        return;
    auto& wallet = WalletModel::Instance();
    if (message.donationMessage && !message.donationMessage->donators.empty())
        wallet.StartRoutine(wallet.FetchFreeLives());
    if (message.collectionDonationMessage && !message.collectionDonationMessage->donators.empty())
        wallet.StartRoutine(wallet.FetchPendingRewards());
}

// ---- giving it

bool GuildsModel::CanHelp(const GuildMessage& guildMessage) const {
    auto& request = guildMessage.donationMessage ? guildMessage.donationMessage : guildMessage.collectionDonationMessage;
    return request && !guildMessage.IsMine() && !request->HasDonated(UserModel::UserId()) && ShouldInclude(guildMessage) &&
           !Data<GuildsData>().FindDeal(guildMessage.id) && !Data<GuildsData>().IsSettled(guildMessage.id);
}

RunningRoutine GuildsModel::DonateLife(Message guildMessage) { return StartRoutine(Donate(std::move(guildMessage), false)); }
RunningRoutine GuildsModel::DonateShard(Message guildMessage) { return StartRoutine(Donate(std::move(guildMessage), true)); }

// The coins are the player's at once, whatever the server says later.
Routine GuildsModel::Donate(Message message, bool isShard) {
    if (!(isShard ? message->collectionDonationMessage : message->donationMessage) || !CanHelp(*message) ||
        !message->TakeUp(UserModel::UserId()))
        co_return;
    GuildDeal deal{.source = isShard ? RewardSource::GuildShardDonation : RewardSource::GuildDonation, .messageId = message->id};
    int32_t coins = isShard ? AlbumGifts::Now().coinsPerShardDonation : GuildSettings::Instance().coinsPerDonation;
    WalletModel::Instance().AddCoins(coins, deal.source, true);
    OnSuccessDonation.Raise(message);
    co_await AskFor(deal);
}

void GuildsModel::ClaimBattlePassGift(Message guildMessage) {
    GuildDeal deal{.source = RewardSource::GuildBattlePassRewardTeammate,
                   .messageId = guildMessage->id,
                   .coins = GuildSettings::Instance().battlePassGiftCoins};
    if (!guildMessage->battlePassMessage || !guildMessage->TakeUp(UserModel::UserId()))
        return;
    StartRoutine([this, deal]() -> Routine {
        co_await AskFor(deal);
        if (Data<GuildsData>().FindDeal(deal.messageId))
            OnRequestUnheard.Raise();
    });
}

// ---- what the server was asked for

// On the disk before the server is asked: it may do it and not be heard, or the game may end.
bool GuildsModel::Note(GuildDeal deal) {
    constexpr size_t MostDeals = 100;  // some are never heard of again
    auto& data = Data<GuildsData>();
    if (!data.FindDeal(deal.messageId))
        data.deals.push_back(deal);
    if (data.deals.size() > MostDeals)
        data.deals.erase(data.deals.begin());
    return SaveGameManager::Instance().BringToDisk();
}

Routine GuildsModel::AskFor(GuildDeal deal) {
    if (Note(deal))
        co_await AskServer(deal);
    if (Data<GuildsData>().FindDeal(deal.messageId))
        FetchLater();  // and with the chat it is asked for again
}

Routine GuildsModel::AskServer(GuildDeal deal) {
    if (deal.source == RewardSource::GuildBattlePassRewardTeammate) {
        if (co_await ClaimBattlePassTeamGiftRequest{.guildMessageId = deal.messageId}.Send())
            Settle(deal.messageId);
        co_return;
    }
    int chat = _chat;
    bool isShard = deal.source == RewardSource::GuildShardDonation;
    auto response = co_await SendDonationRequest{.donationId = deal.messageId, .collectionDonation = isShard}.Send();
    if (response)
        Settle(deal.messageId);
    if (!response || !response->guildMessage)
        co_return;
    AnalyticsTracker::LogEvent("DonateLife");
    if (chat == _chat)
        OnMessage(*response->guildMessage);
}

void GuildsModel::Settle(int64_t messageId) {
    constexpr size_t MostRemembered = 100;
    Pay(messageId);
    auto& data = Data<GuildsData>();
    if (std::erase_if(data.deals, [=](auto& deal) { return deal.messageId == messageId; }) == 0)
        return;
    if (messageId != 0)  // teams may be founded again
        data.settled.push_back(messageId);
    if (data.settled.size() > MostRemembered)
        data.settled.erase(data.settled.begin());
    SaveState();
}

void GuildsModel::Pay(int64_t messageId) {
    auto* deal = Data<GuildsData>().FindDeal(messageId);
    auto& wallet = WalletModel::Instance();
    // What was spent meanwhile can't be asked for again.
    int64_t coins = deal ? std::max<int64_t>(std::exchange(deal->coins, 0), -wallet.Coins()) : 0;
    if (coins == 0)
        return;
    wallet.AddCoins(coins, deal->source, true);
    if (auto gift = _messagesById.find(messageId); gift != _messagesById.end())
        OnSuccessClaimBattleGift.Raise(gift->second);
}

// All that the chat holds is there. What it still offers hasn't been done, and is asked for again. What it doesn't hold may have
// been: that is paid, but stays noted, since whoever has left may come back and find it open.
void GuildsModel::SettleDeals(std::span<GuildMessage> chat) {
    for (auto& deal : std::vector(Data<GuildsData>().deals)) {
        if (deal.messageId == 0)
            continue;
        auto message = std::find_if(chat.begin(), chat.end(), [&](auto& item) { return item.id == deal.messageId; });
        if (message == chat.end() && _messagesById.contains(deal.messageId))
            continue;  // the answer is older than the message, and knows nothing of the deal
        if (message == chat.end())
            Pay(deal.messageId);
        else if (message->TakeUp(UserModel::UserId()))
            StartRoutine(AskFor(deal));
        else
            Settle(deal.messageId);
    }
}

void GuildsModel::ResetRequests() {
    Data<GuildsData>().LastLifeRequestTimestamp = Data<GuildsData>().LastShardsRequestTimestamp = 0;
    SaveState();
}

void GuildsModel::ScheduleNotifications() {
    if (!HasData() || !_myGuild)
        return;
    if (!IsLifeRequestTimeAvailable())
        GameNotificationsManager::RemindAt(NextLifeRequestTimestamp(), "LocalNotifications/guilds_tokens_donation_available_title",
                                           "LocalNotifications/guilds_tokens_donation_available_body");
    if (AlbumGifts::Now().canBeUsed && !IsShardRequestTimeAvailable())
        GameNotificationsManager::RemindAt(NextShardRequestTimestamp(), "LocalNotifications/guilds_donation_available_title",
                                           "LocalNotifications/guilds_donation_available_body");
}
