#include "Features/Guilds/GuildsModel.h"

#include "Communication/RestService.h"
#include "Features/Guilds/GuildRecommendedModel.h"
#include "Features/Guilds/PendingJoinGuildModel.h"
#include "Model/Badges/NotificationBadge.h"
#include "Model/Login/LoginInfoCache.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Rewards/AlbumGifts.h"
#include "Model/Save/SaveGameManager.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/User/UserModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Guilds/GuildRequests.h"
#include "Records/Login/LoginMessages.h"
#include "Records/Rewards/RewardSource.h"
#include "Records/User/UserMessages.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "Settings/GuildSettings.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/Millis.h"

#include <algorithm>

namespace {

// All mates see the same order, also of what was said in one moment.
bool IsOlder(const GuildsModel::Message& a, const GuildsModel::Message& b) {
    return std::pair(a->createdTimestamp, a->id) < std::pair(b->createdTimestamp, b->id);
}
}  // namespace

GuildDeal* GuildsData::FindDeal(int64_t messageId) {
    auto found = std::find_if(deals.begin(), deals.end(), [=](auto& deal) { return deal.messageId == messageId; });
    return found != deals.end() ? &*found : nullptr;
}

bool GuildsData::IsSettled(int64_t messageId) const { return std::find(settled.begin(), settled.end(), messageId) != settled.end(); }

// ---- the player

GuildMemberInfo* GuildsModel::MyMemberInfo() const {
    if (_myGuild)
        for (auto& member : _myGuild->members)
            if (member.userMsg.IsMe())
                return &member;
    return nullptr;
}

int64_t GuildsModel::LastSeenTimestamp() const {
    if (_lastSeenTimestamp < 0)
        _lastSeenTimestamp = UserKeystore::GetLong(LastSeenTimestampKey);
    return _lastSeenTimestamp;
}

void GuildsModel::SetLastSeenTimestamp(int64_t timestamp) {
    _lastSeenTimestamp = timestamp;
    UserKeystore::AddLong(LastSeenTimestampKey, timestamp);
    OnSeen.Raise();
}

void GuildsModel::SetIsInSight(bool isInSight) {
    _isInSight = isInSight;
    SetLastSeenTimestamp(GameTime::UtcNowTimestamp());
}

int32_t GuildsModel::CountNews() const {
    return static_cast<int32_t>(std::count_if(_messages.begin(), _messages.end(), [this](auto& message) {
        bool isRequest = message->donationMessage || message->collectionDonationMessage;
        return isRequest ? CanHelp(*message) : !_isInSight && !message->IsMine() && message->createdTimestamp > LastSeenTimestamp();
    }));
}

int32_t GuildsModel::UnlockLevel() const { return UserModel::Instance().DynamicSettings.guildUnlockLevel; }
bool GuildsModel::IsUnlocked() const { return ProgressionModel::Instance().WonLevels() >= UnlockLevel(); }

RunningRoutine GuildsModel::UnlockGuildFeature() {
    return StartRoutine([this]() -> Routine {
        TutorialModel::Instance().FinishTutorial(TutorialStep::TeamIntroduction, false);
        if (UserModel::Instance().DynamicSettings.autoJoinGuild)
            co_await AutoJoinGuild();
        if (!_myGuild)
            OnGuildUnlocked.Raise();
    });
}

// ---- which guild

void GuildsModel::Initialize(const LoginResponse& loginResponse, UserData&) {
    for (auto* event :
         {&OnGuildUnlocked, &OnLeaveGuild, &OnGuildCreated, &OnGuildJoined, &OnSeen, &OnMultipleMessagesReceived, &MemberPromoted,
          &MemberKicked, &FailedToJoinGuild, &OnEntryUnheard, &GuildEdited, &OnProfileUpdated, &OnMessageRefused, &OnRequestUnheard})
        event->UnsubscribeAll();
    for (auto* event : {&OnDonationsUpdated, &OnCollectionDonationUpdated, &OnSuccessDonation, &OnSuccessClaimBattleGift})
        event->UnsubscribeAll();
    OnMessageRemoved.UnsubscribeAll();
    OnGuildMessageUpdated.UnsubscribeAll();
    _lastSeenTimestamp = -1;
    for (auto* event : {&OnLeaveGuild, &OnGuildCreated, &OnGuildJoined})
        event->Subscribe(*this, [] { UserModel::Instance().GuildChanged.Raise(); });
    auto guild = loginResponse.guildInfo ? std::make_shared<GuildInfo>(*loginResponse.guildInfo) : nullptr;
    if (guild && guild->id == UserKeystore::GetLong(UnsentLeaveKey)) {
        ChangeGuild(TellLeave(guild->id));
        guild.reset();
    } else if (loginResponse.serverClock) {  // it has arrived
        UserKeystore::DeleteKey(UnsentLeaveKey);
    }
    SetMyGuild(std::move(guild));
    if (!loginResponse.serverClock)
        return;  // it is the last login's answer
    SettleFounding();
    if (!_myGuild)
        SettleDeals({});
}

// Everything that belongs to the guild before ends here: its line, its chat, and whatever was asked for it.
void GuildsModel::SetMyGuild(std::shared_ptr<GuildInfo> guild) {
    ++_chat;
    _fetching.Stop();
    _guildsSession.Close();
    _guildsSession.OnGuildMessage.UnsubscribeAll();
    _messages.clear();
    _messagesById.clear();
    _rolesKnownUntil = GameTime::UtcNowTimestamp();
    _refusedMessages.clear();
    _lifeRequestOnItsWay = _shardRequestOnItsWay = 0;
    _myGuild = UserModel::Instance().Me.myGuild = std::move(guild);
    if (!_myGuild)
        return;
    _guildsSession.Initialize(_myGuild->id);
    _guildsSession.OnGuildMessage.Subscribe(*this, &GuildsModel::OnMessage);
    _guildsSession.OnReconnect.Subscribe(*this, [this] { FetchMessages(); });
    // Without a line the chat still goes on, only slower, and whoever was removed hears of it.
    _guildsSession.OnLost.Subscribe(*this, [this] {
        if (!_isServerSilent)
            FetchMessages();
    });
    FetchMessages();
}

void GuildsModel::TakeGuild(std::shared_ptr<GuildInfo> guild) {
    UserKeystore::DeleteKey(UnsentLeaveKey);
    LoginInfoCache::SetGuild(guild);
    SetMyGuild(std::move(guild));
    SettleFounding();
    PendingJoinGuildModel::Instance().EndRequests();
}

void GuildsModel::ProcessLeaveGuild() {
    LoginInfoCache::SetGuild(nullptr);
    SetMyGuild(nullptr);
    SettleDeals({});
    OnLeaveGuild.Raise();
}

// One change at a time, in the order in which they were asked for: the server's answers could overtake each other.
RunningRoutine GuildsModel::ChangeGuild(Routine change) { return _changing = StartRoutine(RunAfter(_changing, std::move(change))); }

// Whoever has got into one meanwhile stays there.
RunningRoutine GuildsModel::EnterGuild(Routine way) { return ChangeGuild(EnterFromNone(std::move(way))); }

Routine GuildsModel::EnterFromNone(Routine way) {
    if (_myGuild)
        co_return;
    if (int64_t left = UserKeystore::GetLong(UnsentLeaveKey))
        co_await TellLeave(left);
    co_await std::move(way);
}

Routine GuildsModel::RunAfter(RunningRoutine earlier, Routine change) {
    co_await earlier;
    co_await std::move(change);
}

RunningRoutine GuildsModel::CreateGuild(GuildInfo guildInfo) { return EnterGuild(Create(std::move(guildInfo))); }

Routine GuildsModel::Create(GuildInfo guildInfo) {
    if (!Note({.source = RewardSource::GuildCreation, .coins = -GuildSettings::Instance().creationPrice}))
        co_return OnEntryUnheard.Raise();
    CreateGuildRequest request{.guildInfo = std::move(guildInfo)};
    auto response = co_await request.Send();
    if (!response) {
        OnEntryUnheard.Raise();
        ChangeGuild(LookForGuild());
    }
    if (!response || !response->guildInfo)
        co_return;
    TakeGuild(std::move(response->guildInfo));
    AnalyticsTracker::LogEvent("CreateGuild", {{"logo", request.guildInfo.logo},
                                               {"isPrivate", request.guildInfo.IsPrivate()},
                                               {"requiredLevel", request.guildInfo.requiredLevel}});
    OnGuildCreated.Raise();
}

// Whoever is a mere member by now has joined another one, and in none the player's own may still come.
void GuildsModel::SettleFounding() {
    if (!_myGuild)
        return;
    auto* me = MyMemberInfo();
    if (auto* deal = Data<GuildsData>().FindDeal(0); deal && me && !me->IsLeader())
        deal->coins = 0;
    Settle(0);
}

// The answer got lost, but the request may have arrived.
Routine GuildsModel::LookForGuild() {
    auto me = co_await UserModel::Instance().GetFullProfile(UserModel::UserId());
    if (_myGuild || !me || !me->user.myGuild)
        co_return;
    auto guild = co_await GuildRecommendedModel::Instance().GetGuildFullInfo(me->user.myGuild->id);
    if (_myGuild || !guild)
        co_return;
    TakeGuild(std::move(guild));
    auto* member = MyMemberInfo();
    (member && member->IsLeader() ? OnGuildCreated : OnGuildJoined).Raise();
}

RunningRoutine GuildsModel::JoinGuild(int64_t guildId, bool isPrivate) { return EnterGuild(Join(guildId, isPrivate)); }

Routine GuildsModel::Join(int64_t guildId, bool isPrivate) {
    auto& requests = PendingJoinGuildModel::Instance();
    if (isPrivate)
        requests.SubscribeForBroadcast(guildId);
    auto response = co_await JoinGuildRequest{.guildId = guildId}.Send();
    if (response && response->guildInfo) {
        TakeGuild(std::move(response->guildInfo));
        OnGuildJoined.Raise();
        AnalyticsTracker::LogEvent("JoinGuild", {{"isPrivate", isPrivate}});
        co_return;
    }
    if (response && !response->failed && !response->full)
        co_return;  // its leaders will answer
    if (isPrivate && response)
        requests.OnFailedRequest(guildId);
    else if (isPrivate)
        requests.OnUnansweredRequest(guildId);
    (response ? FailedToJoinGuild : OnEntryUnheard).Raise();
    if (!response)
        ChangeGuild(LookForGuild());
}

void GuildsModel::JoinGuild(std::shared_ptr<GuildInfo> guildInfo) { EnterGuild(BeLetIn(std::move(guildInfo))); }

Routine GuildsModel::BeLetIn(std::shared_ptr<GuildInfo> guildInfo) {
    TakeGuild(std::move(guildInfo));
    OnGuildJoined.Raise();
    co_return;
}

RunningRoutine GuildsModel::AutoJoinGuild() { return EnterGuild(JoinAny()); }

Routine GuildsModel::JoinAny() {
    auto response = co_await AutoJoinGuildRequest{}.Send();
    if (!response || !response->guildInfo)
        co_return;
    TakeGuild(std::move(response->guildInfo));
    OnGuildJoined.Raise();
    AnalyticsTracker::LogEvent("AutoJoinGuild");
}

RunningRoutine GuildsModel::LeaveGuild() { return ChangeGuild(Leave()); }

Routine GuildsModel::Leave() {
    if (!_myGuild)
        co_return;
    int64_t guildId = _myGuild->id;
    co_await TellLeave(guildId);
    AnalyticsTracker::LogEvent("LeaveGuild");
    if (_myGuild && _myGuild->id == guildId)
        ProcessLeaveGuild();
}

// Without an answer the player has left all the same, and the server is told again later: at the next login, or before the
// player joins another guild.
Routine GuildsModel::TellLeave(int64_t guildId) {
    UserKeystore::AddLong(UnsentLeaveKey, guildId);
    if (co_await LeaveGuildRequest{.guildId = guildId}.Send())
        UserKeystore::DeleteKey(UnsentLeaveKey);
}

Answer<GuildsModel::Guilds> GuildsModel::SearchGuilds(std::string query) {
    AnalyticsTracker::LogEvent("SearchGuild", {{"query", query}});
    auto response = co_await SearchGuildRequest{.query = std::move(query)}.Send();
    Guilds guilds;
    if (response)
        for (auto& guild : response->guilds)
            guilds.push_back(std::make_shared<GuildInfo>(std::move(guild)));
    co_return guilds;
}

// ---- the chat

RunningRoutine GuildsModel::FetchMessages() {
    _isMissingMessages = true;
    if (_myGuild && !_fetching.IsRunning())
        _fetching = StartRoutine(Fetch());
    return _fetching;
}

// What happens while an answer is on its way may be missing in it: then it asks again.
Routine GuildsModel::Fetch() {
    while (_isMissingMessages) {
        _isMissingMessages = false;
        FetchRecentGuildMessagesRequest request;
        // From the first open request on, since others may have helped.
        if (!_messages.empty() && !std::exchange(_isMissingAll, false)) {
            auto open = std::find_if(_messages.begin(), _messages.end(), [](auto& message) { return message->IsOpenRequest(); });
            request.mostRecentTimestamp = (open != _messages.end() ? *open : _messages.back())->createdTimestamp;
        }
        auto response = co_await request.Send();
        _isServerSilent = !response;
        if (!response)
            co_return;
        if (response->notMemberOfGuild) {
            ProcessLeaveGuild();
            co_return;
        }
        if (request.mostRecentTimestamp == 0)
            SettleDeals(response->messages);
        if (response->messages.empty())
            continue;
        for (auto& message : response->messages)
            Take(std::move(message), false);
        std::stable_sort(_messages.begin(), _messages.end(), IsOlder);
        OnMultipleMessagesReceived.Raise();
    }
}

void GuildsModel::OnMessage(GuildMessage& guildMessage) {
    guildMessage.isNew = true;
    Take(std::move(guildMessage), true);
}

void GuildsModel::Take(GuildMessage message, bool isSingle) {
    if (message.promoteUserRequestProto)
        return TakeRole(message, isSingle);
    if (message.kickedGuildMemberProto) {
        // Whoever fetches is a member: such a removal is an old one.
        if (isSingle && message.kickedGuildMemberProto->userId == UserModel::UserId())
            ProcessLeaveGuild();
        return;
    }
    if (auto known = _messagesById.find(message.id); known != _messagesById.end())
        return TakeHelp(Message(known->second), message, isSingle);
    if (Data<GuildsData>().IsSettled(message.id))
        message.TakeUp(UserModel::UserId());

    auto item = std::make_shared<GuildMessage>(std::move(message));
    HearOfHelp(*item);
    if (item->IsMine())
        NoteOwn(*item);
    if (ShouldInclude(*item)) {
        _messagesById[item->id] = item;
        _messages.push_back(item);
        if (isSingle)
            std::stable_sort(_messages.begin(), _messages.end(), IsOlder);
    }
    if (item->answerPendingRequest)
        RemoveAnsweredRequest(*item->answerPendingRequest);
    OnGuildMessageUpdated.Raise(
        {item, isSingle,
         KeepNewestRequest(*item, &GuildMessage::donationMessage) + KeepNewestRequest(*item, &GuildMessage::collectionDonationMessage)});
}

// What was so before the player's own record came is in it.
void GuildsModel::TakeRole(const GuildMessage& message, bool isSingle) {
    auto& member = message.promoteUserRequestProto->updatedMember;
    auto* me = MyMemberInfo();
    if (!me || !member || !member->userMsg.IsMe() || (!isSingle && message.createdTimestamp <= _rolesKnownUntil))
        return;
    _rolesKnownUntil = std::max(_rolesKnownUntil, message.createdTimestamp);
    if (me->memberType == member->memberType)
        return;
    me->memberType = member->memberType;
    // Requests to join are for those who lead.
    std::erase_if(_messages, [this](auto& shown) { return !ShouldInclude(*shown); });
    std::erase_if(_messagesById, [this](auto& known) { return known.second->pendingJoinRequest && !ShouldInclude(*known.second); });
    _isMissingAll = true;
    FetchMessages();
}

// News of an item that is there.
void GuildsModel::TakeHelp(Message known, const GuildMessage& news, bool isSingle) {
    for (auto [kind, event] : {std::pair(&GuildMessage::donationMessage, &OnDonationsUpdated),
                               {&GuildMessage::collectionDonationMessage, &OnCollectionDonationUpdated}}) {
        auto& request = (*known).*kind;
        if (!request || !(news.*kind))
            continue;
        bool hasMore = request->donators.size() < (news.*kind)->donators.size();
        request->Update(*(news.*kind));
        if (hasMore)
            HearOfHelp(*known);
        if (!ShouldInclude(*known))
            std::erase(_messages, known);
        if (isSingle)
            event->Raise(known);
    }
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

// Who asks again takes the earlier request back.
int32_t GuildsModel::KeepNewestRequest(const GuildMessage& request, std::optional<DonationMessage> GuildMessage::*kind) {
    if (!(request.*kind))
        return 0;
    const GuildMessage* newest = &request;
    for (auto& other : _messages)
        if ((*other).*kind && other->userMsg.id == request.userMsg.id && other->createdTimestamp > newest->createdTimestamp)
            newest = other.get();
    return static_cast<int32_t>(std::erase_if(
        _messages, [&](auto& other) { return (*other).*kind && other->userMsg.id == request.userMsg.id && other->id != newest->id; }));
}

void GuildsModel::RemoveAnsweredRequest(const AnswerPendingRequestProto& answer) {
    auto request = std::find_if(_messages.begin(), _messages.end(), [&](auto& message) {
        return answer.requestId > 0 ? message->id == answer.requestId
                                    : message->pendingJoinRequest && message->userMsg.id == answer.requesterUser.id;
    });
    if (request != _messages.end())
        Remove(Message(*request));
}

void GuildsModel::Remove(const Message& message) {
    auto place = std::find(_messages.begin(), _messages.end(), message);
    int index = place == _messages.end() ? -1 : static_cast<int>(place - _messages.begin());
    if (index >= 0)
        _messages.erase(place);
    OnMessageRemoved.Raise(message, index);
}

bool GuildsModel::ShouldInclude(const GuildMessage& message) const {
    return message.ShouldInclude(MyMemberInfo(), AlbumGifts::Now().canBeUsed);
}

std::string GuildsModel::RefusedMessage() const { return _refusedMessages.empty() ? "" : _refusedMessages.front(); }

void GuildsModel::SendMessage(std::string_view message, std::string_view refused) {
    std::erase(_refusedMessages, refused);
    SendChatMessageRequest request{.message = CleanPlayersText(StringUtil::Trim(message), decltype(ChatMessage::message)::MostLetters)};
    if (request.message.empty())
        return;
    StartRoutine(Say(std::move(request.message)));
}

Routine GuildsModel::Say(std::string text) {
    int chat = _chat;
    int64_t start = GameTime::UtcNowTimestamp();
    auto response = co_await SendChatMessageRequest{.message = text}.Send();
    if (chat != _chat)
        co_return;
    if (response && response->guildMessage)
        co_return OnMessage(*response->guildMessage);
    co_await FetchMessages();  // it may have got there all the same
    constexpr int64_t ClocksDiffer = 10'000;
    bool isThere = std::any_of(_messages.begin(), _messages.end(), [&](auto& message) {
        return message->IsMine() && message->createdTimestamp > start - ClocksDiffer && message->chatMessage &&
               message->chatMessage->message == text;
    });
    if (chat != _chat || isThere)
        co_return;
    _refusedMessages.push_back(std::move(text));
    OnMessageRefused.Raise();
}

// The chat knows best what has got there, also from the player's other devices.
void GuildsModel::NoteOwn(const GuildMessage& message) {
    auto& data = Data<GuildsData>();
    if (message.donationMessage)
        data.LastLifeRequestTimestamp = std::max(data.LastLifeRequestTimestamp, message.createdTimestamp);
    if (message.collectionDonationMessage)
        data.LastShardsRequestTimestamp = std::max(data.LastShardsRequestTimestamp, message.createdTimestamp);
    if (message.chatMessage && std::erase(_refusedMessages, message.chatMessage->message) > 0)
        OnMessageRefused.Raise();
}

void GuildsModel::Subscribe() {
    UserModel::Instance().ProfileUpdatedEvent.Subscribe(*this, [this] {
        for (auto& message : _messages)
            if (message->IsMine())
                message->userMsg.UpdateAsMe();
        OnProfileUpdated.Raise();
    });
}

// ---- help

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
    if (Note(deal))
        co_await AskFor(deal);
}

void GuildsModel::ClaimBattlePassGift(Message guildMessage) {
    GuildDeal deal{.source = RewardSource::GuildBattlePassRewardTeammate,
                   .messageId = guildMessage->id,
                   .coins = GuildSettings::Instance().battlePassGiftCoins};
    if (!guildMessage->battlePassMessage || !guildMessage->TakeUp(UserModel::UserId()))
        return;
    StartRoutine([this, deal]() -> Routine {
        if (Note(deal))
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

// ---- for those who lead

void GuildsModel::SendPendingRequestAnswer(const Message& source, bool accepted) {
    AnswerPendingRequest{.requestId = source->id, .accepted = accepted}.Send();
    AnalyticsTracker::LogEvent("SendGuildPendingRequest", {{"accepted", accepted}});
    Remove(Message(source));
}

RunningRoutine GuildsModel::PromoteUser(bool isPromotion, GuildMemberInfo& guildMemberInfo) {
    guildMemberInfo.memberType = isPromotion ? GuildMemberType::CoLeader : GuildMemberType::Member;
    return StartRoutine(
        [this, call = PromoteUserRequest{.promote = isPromotion, .userId = guildMemberInfo.userMsg.id}.Send()]() mutable -> Routine {
            co_await call;
            MemberPromoted.Raise();
        });
}

RunningRoutine GuildsModel::KickUser(const GuildMemberInfo& guildMemberInfo) {
    AnalyticsTracker::LogEvent("KickUser");
    return StartRoutine([this, call = KickGuildMemberRequest{.userId = guildMemberInfo.userMsg.id}.Send()]() mutable -> Routine {
        auto response = co_await call;
        if (response && response->status)
            MemberKicked.Raise();
    });
}

void GuildsModel::EditGuild(const GuildInfo& guildInfo) {
    AnalyticsTracker::LogEvent("EditGuild");
    EditGuildRequest{.guildInfo = guildInfo}.Send();
    if (_myGuild && _myGuild->id == guildInfo.id) {
        _myGuild->description = guildInfo.description;
        _myGuild->guildType = guildInfo.guildType;
        _myGuild->requiredLevel = guildInfo.requiredLevel;
    }
    GuildEdited.Raise();
}

MODEL(GuildsModel, 12)
PART_OF_USER_DATA(GuildsData, GuildsData, 5)
NOTIFICATION_BADGE(
    GuildMenu,
    [](auto& badge) {
        auto& guilds = GuildsModel::Instance();
        for (auto* event :
             {&guilds.OnLeaveGuild, &guilds.OnGuildJoined, &guilds.OnGuildCreated, &guilds.OnSeen, &guilds.OnMultipleMessagesReceived})
            badge.Follow(*event);
        for (auto* event : {&guilds.OnDonationsUpdated, &guilds.OnCollectionDonationUpdated, &guilds.OnSuccessDonation})
            badge.Follow(*event);
        badge.Follow(guilds.OnMessageRemoved);
        badge.Follow(guilds.OnGuildMessageUpdated);
    },
    [] {
        auto& guilds = GuildsModel::Instance();
        if (!guilds.MyGuild())
            return BadgeData();
        auto lives = static_cast<int64_t>(WalletModel::Instance().Wallet().FreeLives.size());
        if (guilds.IsLifeRequestTimeAvailable() && lives < GuildSettings::Instance().maxFreeLivesDonationLimit)
            return BadgeData{.Amount = 1, .IsRed = false};
        return BadgeData{.Amount = guilds.CountNews()};
    })
