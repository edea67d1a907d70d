#pragma once

#include "Records/Guilds/GuildInfo.h"
#include "Utility/RecordTypes.h"

// The items of a guild's chat. There is a record for each kind of item, and a GuildMessage contains one of them.

struct ChatMessage {
    PlayersText<140> message;
    RECORD(ChatMessage, message)
};

// A member asks the other members for lives, or for shards, the currency of the album.
struct DonationMessage {
    int32_t maxDonations = 0;
    std::vector<int64_t> donators;  // ids of the members who have helped
    RECORD(DonationMessage, maxDonations, donators)

    bool IsCompleted() const { return !donators.empty() && static_cast<int64_t>(donators.size()) >= maxDonations; }
    bool IsOpen() const { return !IsCompleted(); }
    bool HasDonated(int64_t userId) const;
    void Update(const DonationMessage& donation);  // takes over a newer copy of this request; ignores an older one
};

struct PendingJoinRequestProto {
    int32_t status = 1;
    RECORD(PendingJoinRequestProto, status)
};

struct AnswerPendingRequestProto {
    bool accepted = false;
    int64_t requestId = 0;  // id of the request; 0 for any request of `requesterUser`
    User requesterUser;
    RECORD(AnswerPendingRequestProto, accepted, requestId, requesterUser)
};

// The chat doesn't show the next two kinds of items. They update the list of members.
struct PromoteUserRequestProto {
    std::optional<GuildMemberInfo> updatedMember;
    RECORD(PromoteUserRequestProto, updatedMember)
};

struct KickedGuildMemberProto {
    int64_t userId = 0;
    RECORD(KickedGuildMemberProto, userId)
};

// A member has bought the Season Pass, which brings a gift for each other member.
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

// An item of the chat. If the chat already has an item with this id, this is an update of that item.
struct GuildMessage {
    int64_t id = 0, createdTimestamp = 0;
    std::optional<ChatMessage> chatMessage;
    std::optional<DonationMessage> donationMessage, collectionDonationMessage;  // requests for lives and for shards
    std::optional<PendingJoinRequestProto> pendingJoinRequest;
    std::optional<AnswerPendingRequestProto> answerPendingRequest;
    std::optional<PromoteUserRequestProto> promoteUserRequestProto;
    std::optional<KickedGuildMemberProto> kickedGuildMemberProto;
    std::optional<BattlePassMessageProto> battlePassMessage;
    std::optional<PromoteBroadcastMessage> promoteBroadcastGuildMessage;
    User userMsg;        // the sender, or the player who wants to join
    bool isNew = false;  // arrived while the player was online, and the chat hasn't animated the new row yet
    RECORD(GuildMessage, id, createdTimestamp, chatMessage, donationMessage, collectionDonationMessage, pendingJoinRequest,
           answerPendingRequest, promoteUserRequestProto, kickedGuildMemberProto, battlePassMessage, promoteBroadcastGuildMessage, userMsg,
           isNew)

    bool IsMine() const { return userMsg.IsMe(); }
    bool IsOpenRequest() const;  // returns whether it is a request that still needs helpers
    // Marks the gift as collected by this player, or the request as answered with this player's help. Returns false if the player can do
    // neither.
    bool AddParticipant(int64_t userId);
    // Returns whether the chat shows this item. `me` is the player's own entry in the guild, or null if there is none.
    bool ShouldInclude(const GuildMemberInfo* me, bool canUseAlbum) const;
};
