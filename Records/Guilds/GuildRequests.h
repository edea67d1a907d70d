#pragma once

#include "Records/Guilds/GuildMessage.h"
#include "Records/User/UserMessages.h"

// The requests about guilds. They don't contain the id of the player, which the server knows from the token. Actions within a guild always
// concern the guild of this player.

struct SendChatMessageResponse {
    std::optional<GuildMessage> guildMessage;
    RECORD(SendChatMessageResponse, guildMessage)
};

struct SendChatMessageRequest : BaseServerRequest<SendChatMessageRequest, SendChatMessageResponse> {
    static constexpr std::string_view Url = "/guilds/send_msg";
    PlayersText<140> message;
    RECORD(SendChatMessageRequest, message)
};

struct FetchRecentGuildMessagesResponse {
    std::vector<GuildMessage> messages;
    bool notMemberOfGuild = false;
    RECORD(FetchRecentGuildMessagesResponse, messages, notMemberOfGuild)
};

struct FetchRecentGuildMessagesRequest : BaseServerRequest<FetchRecentGuildMessagesRequest, FetchRecentGuildMessagesResponse> {
    static constexpr std::string_view Url = "/guilds/fetch_msg";
    int64_t mostRecentTimestamp = 0;  // returns messages created at this time or later; 0 for all messages
    RECORD(FetchRecentGuildMessagesRequest, mostRecentTimestamp)
};

struct CreateDonationResponse {
    std::optional<GuildMessage> donationMessage;
    RECORD(CreateDonationResponse, donationMessage)
};

struct CreateDonationRequest : BaseServerRequest<CreateDonationRequest, CreateDonationResponse> {
    static constexpr std::string_view Url = "/guilds/create_donation";
    bool collectionDonation = false;  // true for shards, false for lives
    RECORD(CreateDonationRequest, collectionDonation)
};

struct SendDonationResponse {
    std::optional<GuildMessage> guildMessage;  // the request, including the new helper
    RECORD(SendDonationResponse, guildMessage)
};

struct SendDonationRequest : BaseServerRequest<SendDonationRequest, SendDonationResponse> {
    static constexpr std::string_view Url = "/guilds/send_donation";
    int64_t donationId = 0;
    bool collectionDonation = false;
    RECORD(SendDonationRequest, donationId, collectionDonation)
};

struct CreateGuildResponse {
    std::shared_ptr<GuildInfo> guildInfo;
    RECORD(CreateGuildResponse, guildInfo)
};

struct CreateGuildRequest : BaseServerRequest<CreateGuildRequest, CreateGuildResponse> {
    static constexpr std::string_view Url = "/guilds/create";
    GuildInfo guildInfo;
    RECORD(CreateGuildRequest, guildInfo)
};

struct GetRecommendedGuildsResponse {
    std::vector<GuildInfo> guilds;
    RECORD(GetRecommendedGuildsResponse, guilds)
};

struct GetRecommendedGuildsRequest : BaseServerRequest<GetRecommendedGuildsRequest, GetRecommendedGuildsResponse> {
    static constexpr std::string_view Url = "/guilds/get_recommended";
    RECORD(GetRecommendedGuildsRequest)
};

struct GetGuildFullInfoResponse {
    std::shared_ptr<GuildInfo> guildInfo;  // includes the members
    RECORD(GetGuildFullInfoResponse, guildInfo)
};

struct GetGuildFullInfoRequest : BaseServerRequest<GetGuildFullInfoRequest, GetGuildFullInfoResponse> {
    static constexpr std::string_view Url = "/guilds/get_full_info";
    int64_t guildId = 0;
    RECORD(GetGuildFullInfoRequest, guildId)
};

struct JoinGuildResponse {
    std::shared_ptr<GuildInfo> guildInfo;  // set if the player has joined at once; a private guild decides later
    bool full = false, failed = false;
    RECORD(JoinGuildResponse, guildInfo, full, failed)
};

struct JoinGuildRequest : BaseServerRequest<JoinGuildRequest, JoinGuildResponse> {
    static constexpr std::string_view Url = "/guilds/join";
    int64_t guildId = 0;
    RECORD(JoinGuildRequest, guildId)
};

struct AutoJoinGuildResponse {
    std::shared_ptr<GuildInfo> guildInfo;
    RECORD(AutoJoinGuildResponse, guildInfo)
};

struct AutoJoinGuildRequest : BaseServerRequest<AutoJoinGuildRequest, AutoJoinGuildResponse> {
    static constexpr std::string_view Url = "/guilds/auto_join";
    RECORD(AutoJoinGuildRequest)
};

struct LeaveGuildRequest : BaseServerRequest<LeaveGuildRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/guilds/leave";
    int64_t guildId = 0;
    RECORD(LeaveGuildRequest, guildId)
};

struct AnswerPendingRequestResponse {
    bool status = false;
    RECORD(AnswerPendingRequestResponse, status)
};

struct AnswerPendingRequest : BaseServerRequest<AnswerPendingRequest, AnswerPendingRequestResponse> {
    static constexpr std::string_view Url = "/guilds/answer_request";
    int64_t requestId = 0;
    bool accepted = false;
    RECORD(AnswerPendingRequest, requestId, accepted)
};

struct SearchGuildResponse {
    std::vector<GuildInfo> guilds;
    RECORD(SearchGuildResponse, guilds)
};

struct SearchGuildRequest : BaseServerRequest<SearchGuildRequest, SearchGuildResponse> {
    static constexpr std::string_view Url = "/guilds/search";
    std::string query;
    RECORD(SearchGuildRequest, query)
};

struct PromoteUserResponse {
    std::optional<GuildMemberInfo> updatedUser;
    RECORD(PromoteUserResponse, updatedUser)
};

struct PromoteUserRequest : BaseServerRequest<PromoteUserRequest, PromoteUserResponse> {
    static constexpr std::string_view Url = "/guilds/promote";
    bool promote = false;  // true: makes the member a co-leader; false: makes the co-leader a member
    int64_t userId = 0;
    RECORD(PromoteUserRequest, promote, userId)
};

struct KickGuildMemberResponse {
    bool status = true;
    RECORD(KickGuildMemberResponse, status)
};

struct KickGuildMemberRequest : BaseServerRequest<KickGuildMemberRequest, KickGuildMemberResponse> {
    static constexpr std::string_view Url = "/guilds/kick";
    int64_t userId = 0;
    RECORD(KickGuildMemberRequest, userId)
};

struct EditGuildRequest : BaseServerRequest<EditGuildRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/guilds/edit";
    GuildInfo guildInfo;
    RECORD(EditGuildRequest, guildInfo)
};

struct ClaimBattlePassTeamGiftRequest : BaseServerRequest<ClaimBattlePassTeamGiftRequest, SuccessResponse> {
    static constexpr std::string_view Url = "/guilds/claim_battle_pass_gift";
    int64_t guildMessageId = 0;
    RECORD(ClaimBattlePassTeamGiftRequest, guildMessageId)
};

// The server sends this message when a private guild has decided whether a player may join. The channel is "/guilds/joint_requests/" and
// the player's id.
struct AnswerJoinRequestBroadcast {
    bool accepted = false;
    std::shared_ptr<GuildInfo> guildInfo;
    RECORD(AnswerJoinRequestBroadcast, accepted, guildInfo)
};
