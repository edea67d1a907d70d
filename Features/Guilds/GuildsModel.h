#pragma once

#include "Features/Guilds/GuildsData.h"
#include "Features/Guilds/GuildsSession.h"
#include "Model/BaseModel.h"
#include "Records/Guilds/GuildMessage.h"

#include <span>
#include <unordered_map>

struct GuildMessageUpdateEvent {
    std::shared_ptr<::GuildMessage> GuildMessage;
    bool IsSingleMessage = false;  // came alone, not with all that was missed
    int32_t MessagesRemoved = 0;   // older requests of the same player, which it replaces
};

// The player's guild, which players know as their team: who is in it, what is said there, who asks for help and who gives it.
//
// An item of the chat is one record for the list here and for the rows that show it: rows hold the same pointer. Operations that
// return a RunningRoutine run to their end, whether somebody waits for them or not.
class GuildsModel : public BaseModel<GuildsModel> {
public:
    static constexpr int32_t RequiredUserLevelIncrement = 50;
    static constexpr std::string_view LastSeenTimestampKey = "LastsSeenTimestampKey";

    using Message = std::shared_ptr<GuildMessage>;
    using Guilds = std::vector<std::shared_ptr<GuildInfo>>;

    Event<> OnGuildUnlocked{"guilds unlocked"};
    Event<> OnLeaveGuild{"guild left"};  // also when the player was removed
    Event<> OnGuildCreated{"guild created"};
    Event<> OnGuildJoined{"guild joined"};
    Event<> OnSeen{"guild seen"};
    Event<const Message&, int> OnMessageRemoved{"guild message removed"};  // and where it stood; -1: nowhere
    Event<> OnMultipleMessagesReceived{"guild messages received"};
    Event<const Message&> OnDonationsUpdated{"lives given"};
    Event<const Message&> OnCollectionDonationUpdated{"shards given"};
    Event<> MemberPromoted{"guild member promoted"};
    Event<> MemberKicked{"guild member removed"};
    Event<> FailedToJoinGuild{"guild not joined"};  // the server has refused
    Event<> OnEntryUnheard{"no answer about a guild"};  // whether the player is in it now
    Event<> GuildEdited{"guild edited"};
    Event<const Message&> OnSuccessDonation{"help given"};  // by the player
    Event<const Message&> OnSuccessClaimBattleGift{"guild gift taken"};
    Event<> OnMessageRefused{"guild message refused"};  // or what was refused has found its way
    Event<> OnRequestUnheard{"guild request unheard"};  // of a member; it can be made again
    Event<> OnProfileUpdated{"own guild messages updated"};
    Event<const GuildMessageUpdateEvent&> OnGuildMessageUpdated{"guild message"};

    bool IsChangingGuild() const { return _changing.IsRunning(); }  // the server is being asked
    const std::shared_ptr<GuildInfo>& MyGuild() const { return _myGuild; }  // null without one
    GuildMemberInfo* MyMemberInfo() const;                                  // null without a guild
    const std::vector<Message>& Messages() const { return _messages; }      // the oldest first
    bool FetchingMessages() const { return _fetching.IsRunning() && _messages.empty(); }
    bool MissesMessages() const { return _isServerSilent && _messages.empty(); }  // not that nobody has said anything
    int64_t LastSeenTimestamp() const;
    void SetIsInSight(bool isInSight);  // the team's page: all that is said meanwhile is seen
    int32_t CountNews() const;          // what the player hasn't seen, and whom the player could help

    int32_t UnlockLevel() const;
    bool IsUnlocked() const;
    RunningRoutine UnlockGuildFeature();

    // ---- which guild
    RunningRoutine CreateGuild(GuildInfo guildInfo);  // OnGuildCreated tells that it worked
    RunningRoutine JoinGuild(int64_t guildId, bool isPrivate);
    void JoinGuild(std::shared_ptr<GuildInfo> guildInfo);  // that has let the player in
    RunningRoutine AutoJoinGuild();
    RunningRoutine LeaveGuild();
    Answer<Guilds> SearchGuilds(std::string query);

    // ---- the chat
    RunningRoutine FetchMessages();  // all that is missing
    void SendMessage(std::string_view message, std::string_view refused = {});  // in place of one that was refused
    std::string RefusedMessage() const;  // that never got there, for the player to send again; empty: none
    void OnMessage(GuildMessage& guildMessage);  // one that came by itself

    // ---- help
    int64_t LastLifeRequestTimestamp() const;  // one that hasn't reached the others counts for as long as it may
    int64_t LastShardRequestTimestamp() const;
    int64_t NextLifeRequestTimestamp() const;
    int64_t NextShardRequestTimestamp() const;
    bool IsLifeRequestTimeAvailable() const;
    bool IsShardRequestTimeAvailable() const;
    bool IsReachedMaxFreeLivesForDonationRequest() const;
    bool CanMakeDonationRequest() const { return IsLifeRequestTimeAvailable() && !IsReachedMaxFreeLivesForDonationRequest(); }
    void CreateDonationRequest();            // for lives
    void CreateCollectionDonationRequest();  // for shards
    bool CanHelp(const GuildMessage& guildMessage) const;
    RunningRoutine DonateLife(Message guildMessage);
    RunningRoutine DonateShard(Message guildMessage);
    void ClaimBattlePassGift(Message guildMessage);
    void ResetRequests();  // both can be made at once again

    // ---- for those who lead
    void SendPendingRequestAnswer(const Message& source, bool accepted);
    RunningRoutine PromoteUser(bool isPromotion, std::shared_ptr<GuildMemberInfo> member);
    RunningRoutine KickUser(const GuildMemberInfo& guildMemberInfo);
    void EditGuild(const GuildInfo& guildInfo);

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void Subscribe() override;
    void ScheduleNotifications() override;

private:
    void SetLastSeenTimestamp(int64_t timestamp);
    std::shared_ptr<GuildInfo> FindGuild(const LoginResponse& loginResponse);
    void FollowOtherDevice(const LoginResponse& loginResponse);
    void SetMyGuild(std::shared_ptr<GuildInfo> guild);
    void TakeGuild(std::shared_ptr<GuildInfo> guild);
    void ProcessLeaveGuild();
    RunningRoutine ChangeGuild(Routine change);
    RunningRoutine EnterGuild(Routine way);
    Routine EnterFromNone(Routine way);
    Routine RunAfter(RunningRoutine earlier, Routine change);
    Routine Create(GuildInfo guildInfo);
    Routine Join(int64_t guildId, bool isPrivate);
    Routine BeLetIn(std::shared_ptr<GuildInfo> guildInfo);
    Routine JoinAny();
    Routine Leave();
    Routine TellLeave(int64_t guildId);
    Routine LookForGuild();
    void SettleFounding();

    Routine Fetch();
    void FetchLater();
    void Take(GuildMessage message, bool isSingle);
    void HearOfRole(const GuildMemberInfo& member, int64_t time, bool isSingle);
    void TakeHelp(Message known, const GuildMessage& news, bool isSingle);
    void HearOfHelp(const GuildMessage& message);
    int32_t KeepNewestRequest(const GuildMessage& request, std::optional<DonationMessage> GuildMessage::*kind);
    void RemoveAnsweredRequest(const AnswerPendingRequestProto& answer);
    void Remove(const Message& message);
    bool ShouldInclude(const GuildMessage& message) const;

    Routine Say(std::string text);
    void NoteOwn(const GuildMessage& message);
    Routine Ask(bool forShards);
    Routine Donate(Message message, bool isShard);

    bool Note(GuildDeal deal);
    Routine AskFor(GuildDeal deal);
    Routine AskServer(GuildDeal deal);
    void Settle(int64_t messageId);
    void Pay(int64_t messageId);
    void SettleDeals(std::span<GuildMessage> chat);

    std::shared_ptr<GuildInfo> _myGuild;
    RunningRoutine _changing;
    int _chat = 0;  // which one: answers that belong to an earlier one are dropped
    std::vector<Message> _messages;
    std::unordered_map<int64_t, Message> _messagesById;  // also those that are no longer shown
    bool _isInSight = false;
    mutable int64_t _lastSeenTimestamp = -1;
    int64_t _rolesKnownUntil = 0;
    int64_t _fetchedUntil = 0;  // the chat is whole up to there
    std::vector<std::string> _refusedMessages;
    int64_t _lifeRequestOnItsWay = 0, _shardRequestOnItsWay = 0;  // since when; 0: none
    RunningRoutine _fetching, _waitingToFetch;
    bool _isMissingMessages = false, _isMissingAll = false, _isServerSilent = false;
    GuildsSession _guildsSession;
};
