#include "Records/Guilds/GuildRequests.h"
#include "Server/Guilds/GuildChat.h"
#include "Server/Guilds/Guilds.h"
#include "Server/Guilds/Mates.h"
#include "Server/Messages/Users.h"
#include "Server/Population.h"
#include "Utility/Contains.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>

namespace {
// The player who has sent the request, with the player's guild. Refuses the request if the player is in no guild.
struct Member {
    explicit Member(RequestContext& context)
        : guilds(context),
          guildId(guilds.GuildOf(context.userId)),
          chat(context, guildId),
          mates(context) {
        if (guildId == 0)
            throw HttpError{403};
    }
    Guilds guilds;
    int64_t guildId;
    GuildChat chat;
    Mates mates;
};

// A member who may do this to other members: the leader, or a co-leader if `leastType` is CoLeader. Refuses the request of any other
// member.
struct Leader : Member {
    explicit Leader(RequestContext& context, int32_t leastType = GuildMemberType::Leader) : Member(context), guild(guilds.Find(guildId)) {
        if (Find(context.userId).memberType > leastType)
            throw HttpError{403};
    }
    GuildMemberInfo& Find(int64_t userId) const {
        for (auto& member : guild->members)
            if (member.userMsg.id == userId)
                return member;
        throw HttpError{404};
    }
    GuildMemberInfo& FindOther(const RequestContext& context, int64_t userId) const {
        if (userId == context.userId)
            throw HttpError{400};
        return Find(userId);
    }
    std::shared_ptr<GuildInfo> guild;
};

template <class Text>
void CheckText(const Text& text, int leastLetters) {
    if (text.wasCleaned || StringUtil::CountLetters(StringUtil::Trim(text)) < leastLetters)
        throw HttpError{400};
}

void CheckGuild(const GuildInfo& guild) {
    CheckText(guild.description, /*leastLetters=*/0);

    constexpr int32_t HighestLevel = 100'000;
    bool hasKnownType = Contains(GuildTypes, guild.guildType);
    bool hasValidLevel = guild.requiredLevel >= 0 && guild.requiredLevel <= HighestLevel;
    if (!hasKnownType || !hasValidLevel)
        throw HttpError{400};
}

// ---- Search

// Returns guilds that the player can join: some that players have founded, then those in the player's language, then a few in each other
// language.
std::vector<GuildInfo> Recommend(RequestContext& context) {
    constexpr int MaxInOwnLanguage = 10, MaxInOtherLanguage = 3, MaxOfPlayers = 5;
    auto& people = Population::Instance();
    Guilds guilds(context);
    // The server doesn't know where the player lives, so it takes its own country.
    auto ownLanguage = people.FindCountry(ReadLoginSettings().userProperties->country).language;
    int32_t wonLevels = CountWonLevels(context, context.userId);
    std::map<std::string, std::vector<GuildInfo>> teamsByLanguage;
    std::vector<GuildInfo> found;
    for (auto& guild : guilds.Rank()) {
        if (guild.requiredLevel > wonLevels || Guilds::IsFull(guild))
            continue;

        auto* entry = people.FindTeamEntry(guild.id);  // null if a player has founded the guild
        if (!entry && found.size() < MaxOfPlayers)
            found.push_back(guild);
        else if (entry && !entry->refusesAll)
            teamsByLanguage[people.CountryOfTeam(guild.id).language].push_back(guild);
    }

    auto addFirst = [&](std::vector<GuildInfo>& teams, size_t maxCount) {
        auto count = static_cast<ptrdiff_t>(std::min(maxCount, teams.size()));
        found.insert(found.end(), teams.begin(), teams.begin() + count);
    };
    addFirst(teamsByLanguage[ownLanguage], MaxInOwnLanguage);
    for (auto& [language, teams] : teamsByLanguage)
        if (language != ownLanguage)
            addFirst(teams, MaxInOtherLanguage);
    return found;
}

GetRecommendedGuildsResponse GetRecommended(RequestContext& context, const GetRecommendedGuildsRequest&) { return {Recommend(context)}; }

// Returns the best guilds whose name contains the text that the player has entered.
SearchGuildResponse Search(RequestContext& context, const SearchGuildRequest& request) {
    constexpr size_t MaxResults = 50;
    SearchGuildResponse response;
    auto query = ToLowerCase(StringUtil::Trim(request.query));
    if (query.empty())
        return response;

    for (auto& guild : Guilds(context).Rank()) {
        bool isMatch = ToLowerCase(guild.name).find(query) != std::string::npos;
        if (isMatch && response.guilds.size() < MaxResults)
            response.guilds.push_back(guild);
    }
    return response;
}

GetGuildFullInfoResponse GetFullInfo(RequestContext& context, const GetGuildFullInfoRequest& request) {
    return {Guilds(context).Find(request.guildId)};
}

// ---- Joining and leaving

std::shared_ptr<GuildInfo> JoinNow(RequestContext& context, int64_t guildId) {
    Guilds guilds(context);
    guilds.Join(guildId, context.userId);
    Mates(context).OnPlayerJoined(guildId, context.userId);
    return guilds.Find(guildId);
}

// Adds the player to a guild that the player has chosen. If it is private, asks its leaders instead. If the player is a member already, the
// answer to an earlier request got lost, so returns the guild again.
JoinGuildResponse Join(RequestContext& context, const JoinGuildRequest& request) {
    Guilds guilds(context);
    auto guild = guilds.Find(request.guildId);
    if (!guild)
        return {.failed = true};

    int64_t ownGuildId = guilds.GuildOf(context.userId);
    if (ownGuildId == guild->id)
        return {guild};

    if (guild->requiredLevel > CountWonLevels(context, context.userId))
        return {.failed = true};
    if (Guilds::IsFull(*guild))
        return {.full = true};

    // The game only sends this request if it thinks that the player is in no guild. If the player is in one, a private guild has accepted
    // the player in the meantime. The player leaves it for an open guild, but stays there instead of asking another private one.
    if (!guild->IsPrivate())
        return {JoinNow(context, guild->id)};
    if (ownGuildId != 0)
        return {guilds.Find(ownGuildId)};

    auto requestedIds = guilds.FindRequestedGuilds(context.userId);
    bool hasAsked = Contains(requestedIds, guild->id);
    if (!hasAsked)
        Mates(context).OnMessage(guild->id, guilds.AskToJoin(guild->id, context.userId));
    return {};
}

// Adds a player who doesn't want to choose to the first recommended guild that everybody can join. If the player is in a guild already, the
// answer to an earlier request got lost, so returns that guild.
AutoJoinGuildResponse AutoJoin(RequestContext& context, const AutoJoinGuildRequest&) {
    Guilds guilds(context);
    int64_t ownGuildId = guilds.GuildOf(context.userId);
    if (ownGuildId != 0)
        return {guilds.Find(ownGuildId)};

    for (auto& guild : Recommend(context))
        if (!guild.IsPrivate())
            return {JoinNow(context, guild.id)};
    return {};
}

// A player founds a guild.
CreateGuildResponse Create(RequestContext& context, const CreateGuildRequest& request) {
    constexpr size_t MaxLogoLength = 40;
    CheckText(request.guildInfo.name, /*leastLetters=*/3);
    CheckGuild(request.guildInfo);
    if (request.guildInfo.logo.size() > MaxLogoLength)
        throw HttpError{400};

    Guilds guilds(context);
    int64_t guildId = guilds.CreateGuild(request.guildInfo, context.userId);
    Mates(context).OnPlayerJoined(guildId, context.userId);  // invented players soon begin to join the guild
    return {guilds.Find(guildId)};
}

// If the answer to an earlier request got lost, the player may already be in another guild. Leave only the guild that the request names.
SuccessResponse Leave(RequestContext& context, const LeaveGuildRequest& request) {
    Guilds guilds(context);
    if (request.guildId != 0 && guilds.GuildOf(context.userId) == request.guildId)
        guilds.Leave(context.userId);
    return {};
}

// ---- Requests of leaders

// A leader accepts or refuses a player who has asked to join. A full guild refuses the player in any case. The status is false if the
// request isn't open any more, or if the leader wanted to accept the player but the guild is full.
AnswerPendingRequestResponse AnswerRequest(RequestContext& context, const AnswerPendingRequest& request) {
    Leader leader(context, GuildMemberType::CoLeader);
    auto joinRequest = leader.chat.Find(request.requestId);
    if (!joinRequest)
        return {.status = false};

    bool hasRoom = !Guilds::IsFull(*leader.guild);
    bool isAccepted = request.accepted && hasRoom;
    bool isAnswered = leader.guilds.AnswerRequest(leader.guildId, joinRequest->id, context.userId, isAccepted);
    if (!isAnswered)
        return {.status = false};
    if (isAccepted)
        leader.mates.OnPlayerJoined(leader.guildId, joinRequest->userMsg.id);
    return {.status = hasRoom || !request.accepted};
}

PromoteUserResponse Promote(RequestContext& context, const PromoteUserRequest& request) {
    Leader leader(context);
    auto& member = leader.FindOther(context, request.userId);
    int32_t memberType = request.promote ? GuildMemberType::CoLeader : GuildMemberType::Member;
    if (member.memberType != memberType)
        leader.guilds.SetMemberType(request.userId, memberType);
    member.memberType = memberType;
    return {member};
}

KickGuildMemberResponse Kick(RequestContext& context, const KickGuildMemberRequest& request) {
    Leader leader(context);
    leader.FindOther(context, request.userId);
    leader.guilds.Remove(request.userId);
    return {};
}

SuccessResponse Edit(RequestContext& context, const EditGuildRequest& request) {
    Leader leader(context);
    auto& guild = request.guildInfo;
    if (guild.id != leader.guildId)
        throw HttpError{403};
    CheckGuild(guild);
    context.database.Query("UPDATE guilds SET description = ?, guildType = ?, requiredLevel = ? WHERE id = ?",
                           {std::string_view(guild.description), guild.guildType, guild.requiredLevel, guild.id});
    return {};
}

// ---- Chat and help

SendChatMessageResponse SendChatMessage(RequestContext& context, const SendChatMessageRequest& request) {
    Member me(context);
    CheckText(request.message, /*leastLetters=*/1);
    GuildMessage message;
    message.chatMessage = {request.message};
    message = me.chat.Add(context.userId, std::move(message));
    me.mates.OnMessage(me.guildId, message);
    return {std::move(message)};
}

// The game of a member asks for the chat, for example when it starts. Returns the messages that it doesn't have yet.
FetchRecentGuildMessagesResponse Fetch(RequestContext& context, const FetchRecentGuildMessagesRequest& request) {
    int64_t guildId = Guilds(context).GuildOf(context.userId);
    if (guildId == 0)
        return {.notMemberOfGuild = true};
    Mates(context).OnChatFetched(guildId, context.userId);
    return {GuildChat(context, guildId).FindSince(request.mostRecentTimestamp, context.userId)};
}

// A player asks the other members for lives, or for shards of the album.
CreateDonationResponse AskForHelp(RequestContext& context, const CreateDonationRequest& request) {
    Member me(context);
    auto message = me.guilds.AskForHelp(me.guildId, context.userId, request.collectionDonation);
    me.mates.OnMessage(me.guildId, message);
    return {std::move(message)};
}

// A player gives another member a life or a shard of the album. If the request is already filled, returns it with its helpers.
SendDonationResponse Help(RequestContext& context, const SendDonationRequest& request) {
    Member me(context);
    auto helpRequest = me.chat.Find(request.donationId);
    if (!helpRequest)
        throw HttpError{404};
    bool isSameKind =
        request.collectionDonation ? helpRequest->collectionDonationMessage.has_value() : helpRequest->donationMessage.has_value();
    if (!isSameKind)
        throw HttpError{404};
    if (helpRequest->userMsg.id == context.userId)
        throw HttpError{403};

    auto updatedRequest = me.guilds.Help(me.guildId, *helpRequest, context.userId);
    me.mates.OnHelped(me.guildId, updatedRequest, context.userId);
    return {std::move(updatedRequest)};
}

// A member who has bought the Season Pass has sent a gift to the guild. Each other member can collect it once.
SuccessResponse ClaimGift(RequestContext& context, const ClaimBattlePassTeamGiftRequest& request) {
    Member me(context);
    auto gift = me.chat.Find(request.guildMessageId);
    if (!gift || !gift->battlePassMessage || !gift->battlePassMessage->CanClaim(context.userId))
        return {.success = false};
    gift->battlePassMessage->Claim(context.userId);
    me.chat.Update(*gift);
    return {};
}

const MessageFamily messages(
    "CREATE TABLE IF NOT EXISTS guilds("
    "id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT, description TEXT, guildType INTEGER, requiredLevel INTEGER, logo TEXT, language "
    "TEXT);"
    "CREATE TABLE IF NOT EXISTS guildMembers("
    "userId INTEGER PRIMARY KEY, guildId INTEGER, memberType INTEGER, joined INTEGER, seen INTEGER DEFAULT 0);"
    "CREATE INDEX IF NOT EXISTS membersOfGuild ON guildMembers(guildId);"
    "CREATE TABLE IF NOT EXISTS guildRequests("
    "userId INTEGER, guildId INTEGER, messageId INTEGER, accepted INTEGER, PRIMARY KEY(userId, guildId)) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS guildMessages("
    "id INTEGER PRIMARY KEY AUTOINCREMENT, guildId INTEGER, created INTEGER, userId INTEGER, isOpen INTEGER, line TEXT, message TEXT);"
    "CREATE INDEX IF NOT EXISTS messagesOfGuild ON guildMessages(guildId, created);"
    "CREATE TABLE IF NOT EXISTS helps("
    "userId INTEGER PRIMARY KEY, made INTEGER DEFAULT 0, received INTEGER DEFAULT 0, shards INTEGER DEFAULT 0);"
    "CREATE TABLE IF NOT EXISTS mateDeeds("
    "id INTEGER PRIMARY KEY AUTOINCREMENT, due INTEGER, does INTEGER, guildId INTEGER, about INTEGER, mate INTEGER);"
    "CREATE INDEX IF NOT EXISTS deedsByTime ON mateDeeds(due);"
    // Forget planned reactions to deleted messages and to players who have left. Otherwise one player could plan thousands, for example by
    // joining and leaving again and again, and the server would be busy with them for many seconds.
    "CREATE TRIGGER IF NOT EXISTS messageDeleted AFTER DELETE ON guildMessages BEGIN "
    "DELETE FROM mateDeeds WHERE guildId = old.guildId AND about = old.id; END;"
    "CREATE TRIGGER IF NOT EXISTS memberLeft AFTER DELETE ON guildMembers BEGIN "
    "DELETE FROM mateDeeds WHERE guildId = old.guildId AND about = old.userId; END;",
    {MayRunTwice<&GetRecommended>(), MayRunTwice<&Search>(), MayRunTwice<&GetFullInfo>(), MayRunTwice<&Join>(), MayRunTwice<&AutoJoin>(),
     CountsEachTime<&Create>(), MayRunTwice<&Leave>(), MayRunTwice<&AnswerRequest>(), MayRunTwice<&Promote>(), CountsEachTime<&Kick>(),
     MayRunTwice<&Edit>(), CountsEachTime<&SendChatMessage>(), MayRunTwice<&Fetch>(), CountsEachTime<&AskForHelp>(), MayRunTwice<&Help>(),
     MayRunTwice<&ClaimGift>()});
}  // namespace
