#pragma once

#include "Records/Guilds/GuildInfo.h"
#include "Utility/RecordTypes.h"

// What can stand in a guild's chat. An item has one of these.

struct ChatMessage {
    PlayersText<140> message;
    RECORD(ChatMessage, message)
};

// Somebody asks the others for lives, or for shards of the album.
struct DonationMessage {
    int32_t maxDonations = 0;
    std::vector<int64_t> donators;  // who has helped
    RECORD(DonationMessage, maxDonations, donators)

    bool IsCompleted() const { return !donators.empty() && static_cast<int64_t>(donators.size()) >= maxDonations; }
    bool IsOpen() const { return !IsCompleted(); }
    bool HasDonated(int64_t userId) const;
    void Update(const DonationMessage& donation);  // a newer copy; older ones change nothing
};

struct PendingJoinRequestProto {
    int32_t status = 1;
    RECORD(PendingJoinRequestProto, status)
};

struct AnswerPendingRequestProto {
    bool accepted = false;
    int64_t requestId = 0;  // the item that asked; 0: whatever `requesterUser` asked
    User requesterUser;
    RECORD(AnswerPendingRequestProto, accepted, requestId, requesterUser)
};

// For the lists of members, not for the chat.
struct PromoteUserRequestProto {
    std::optional<GuildMemberInfo> updatedMember;
    RECORD(PromoteUserRequestProto, updatedMember)
};

struct KickedGuildMemberProto {
    int64_t userId = 0;
    RECORD(KickedGuildMemberProto, userId)
};

// Whoever bought the pass gives something to the others.
struct BattlePassMessageProto {
    std::vector<int64_t> availableUserIds, claimedUserIds;
    RECORD(BattlePassMessageProto, availableUserIds, claimedUserIds)

    bool CanClaim(int64_t userId) const;
    void Claim(int64_t userId) { claimedUserIds.push_back(userId); }
};

struct PromoteBroadcastMessage {
    int32_t newMemberType = 0;
    RECORD(PromoteBroadcastMessage, newMemberType)
};

// An item of the chat; one with a known id is news of the same item.
struct GuildMessage {
    int64_t id = 0, createdTimestamp = 0;
    std::optional<ChatMessage> chatMessage;
    std::optional<DonationMessage> donationMessage, collectionDonationMessage;  // lives, shards
    std::optional<PendingJoinRequestProto> pendingJoinRequest;
    std::optional<AnswerPendingRequestProto> answerPendingRequest;
    std::optional<PromoteUserRequestProto> promoteUserRequestProto;
    std::optional<KickedGuildMemberProto> kickedGuildMemberProto;
    std::optional<BattlePassMessageProto> battlePassMessage;
    std::optional<PromoteBroadcastMessage> promoteBroadcastGuildMessage;
    User userMsg;        // who sent it, or wants to join
    bool isNew = false;  // came alone, and its row hasn't shown yet how it comes in
    RECORD(GuildMessage, id, createdTimestamp, chatMessage, donationMessage, collectionDonationMessage, pendingJoinRequest,
           answerPendingRequest, promoteUserRequestProto, kickedGuildMemberProto, battlePassMessage, promoteBroadcastGuildMessage, userMsg,
           isNew)

    bool IsMine() const { return userMsg.IsMe(); }
    bool IsOpenRequest() const;  // for help
    // Whether this player could still take the gift or help here. From then on it looks as if that was done.
    bool TakeUp(int64_t userId);
    // Whether the chat shows it. `me` is the player's own entry in the guild, null without one.
    bool ShouldInclude(const GuildMemberInfo* me, bool canUseAlbum) const;
};
