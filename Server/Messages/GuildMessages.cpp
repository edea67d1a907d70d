#include "Records/Guilds/GuildRequests.h"
#include "Server/Guilds/GuildChat.h"
#include "Server/Guilds/Guilds.h"
#include "Server/Guilds/Mates.h"
#include "Server/Messages/Users.h"
#include "Server/Population.h"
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
        auto& members = guild->members;
        auto found = std::find_if(members.begin(), members.end(), [userId](auto& member) { return member.userMsg.id == userId; });
        return found != members.end() ? *found : throw HttpError{404};
    }
    GuildMemberInfo& FindOther(const RequestContext& context, int64_t userId) const {
        return userId != context.userId ? Find(userId) : throw HttpError{400};
    }
    std::shared_ptr<GuildInfo> guild;
};

template <class Text>
void ExpectClean(const Text& text, int leastLetters) {
    if (text.wasCleaned || StringUtil::CountLetters(StringUtil::Trim(text)) < leastLetters)
        throw HttpError{400};
}

void ExpectSound(const GuildInfo& guild) {
    constexpr int32_t HighestLevel = 100'000;
    ExpectClean(guild.description, 0);
    if (std::find(std::begin(GuildTypes), std::end(GuildTypes), guild.guildType) == std::end(GuildTypes) || guild.requiredLevel < 0 ||
        guild.requiredLevel > HighestLevel)
        throw HttpError{400};
}

// ---- Search

// Returns guilds that the player can join: some that players have founded, then those in the language of the player's country,
// then a few in each other language.
std::vector<GuildInfo> Recommend(RequestContext& context) {
    constexpr int AtHome = 10, Elsewhere = 3, OfPlayers = 5;
    auto& people = Population::Instance();
    Guilds guilds(context);
    auto home = people.FindCountry(ReadLoginSettings().userProperties->country).language;
    int32_t won = CountWonLevels(context, context.userId);
    std::map<std::string, std::vector<GuildInfo>> byLanguage;
    std::vector<GuildInfo> found;
    for (auto& guild : guilds.Rank()) {
        if (guild.requiredLevel > won || guild.capacity >= Guilds::MostMembers)
            continue;
        auto* entry = people.FindTeamEntry(guild.id);
        if (!entry && found.size() < OfPlayers)
            found.push_back(guild);
        else if (entry && !entry->refusesAll)
            byLanguage[people.CountryOfTeam(guild.id).language].push_back(guild);
    }
    auto add = [&](std::vector<GuildInfo>& list, size_t most) {
        found.insert(found.end(), list.begin(), list.begin() + static_cast<ptrdiff_t>(std::min(most, list.size())));
    };
    add(byLanguage[home], AtHome);
    for (auto& [language, list] : byLanguage)
        if (language != home)
            add(list, Elsewhere);
    return found;
}

GetRecommendedGuildsResponse GetRecommended(RequestContext& context, const GetRecommendedGuildsRequest&) { return {Recommend(context)}; }

SearchGuildResponse Search(RequestContext& context, const SearchGuildRequest& request) {
    constexpr size_t Most = 50;
    SearchGuildResponse response;
    auto query = ToLowerCase(StringUtil::Trim(request.query));
    for (auto& guild : Guilds(context).Rank())
        if (!query.empty() && response.guilds.size() < Most && ToLowerCase(guild.name).find(query) != std::string::npos)
            response.guilds.push_back(guild);
    return response;
}

GetGuildFullInfoResponse GetFullInfo(RequestContext& context, const GetGuildFullInfoRequest& request) {
    return {Guilds(context).Find(request.guildId)};
}

// ---- Joining and leaving

JoinGuildResponse JoinNow(RequestContext& context, int64_t guildId) {
    Guilds guilds(context);
    if (guilds.GuildOf(context.userId) != guildId) {
        guilds.Join(guildId, context.userId);
        Mates(context).OnPlayerJoined(guildId, context.userId);
    }
    return {guilds.Find(guildId)};
}

JoinGuildResponse Join(RequestContext& context, const JoinGuildRequest& request) {
    Guilds guilds(context);
    auto guild = guilds.Find(request.guildId);
    bool isMember = guild && guilds.GuildOf(context.userId) == guild->id;
    if (!guild || (!isMember && guild->requiredLevel > CountWonLevels(context, context.userId)))
        return {.failed = true};
    if (!isMember && guild->capacity >= Guilds::MostMembers)
        return {.full = true};
    if (isMember || !guild->IsPrivate())
        return JoinNow(context, guild->id);
    // The game only asks to join if it thinks that the player is in no guild. So another private guild has accepted the player in
    // the meantime: return that one.
    if (int64_t home = guilds.GuildOf(context.userId))
        return {guilds.Find(home)};
    auto asked = guilds.FindAsked(context.userId);
    if (std::find(asked.begin(), asked.end(), guild->id) == asked.end())
        Mates(context).OnMessage(guild->id, guilds.AskToJoin(guild->id, context.userId));
    return {};
}

AutoJoinGuildResponse AutoJoin(RequestContext& context, const AutoJoinGuildRequest&) {
    if (int64_t guildId = Guilds(context).GuildOf(context.userId))
        return {JoinNow(context, guildId).guildInfo};
    for (auto& guild : Recommend(context))
        if (!guild.IsPrivate())
            return {JoinNow(context, guild.id).guildInfo};
    return {};
}

CreateGuildResponse Create(RequestContext& context, const CreateGuildRequest& request) {
    constexpr size_t LongestLogo = 40;
    ExpectClean(request.guildInfo.name, 3);
    ExpectSound(request.guildInfo);
    if (request.guildInfo.logo.size() > LongestLogo)
        throw HttpError{400};
    Guilds guilds(context);
    int64_t guildId = guilds.Found(request.guildInfo, context.userId);
    Mates(context).OnPlayerJoined(guildId, context.userId);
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

AnswerPendingRequestResponse AnswerRequest(RequestContext& context, const AnswerPendingRequest& request) {
    Leader leader(context, GuildMemberType::CoLeader);
    auto asked = leader.chat.Find(request.requestId);
    bool hasRoom = leader.guild->capacity < Guilds::MostMembers;
    if (!asked || !leader.guilds.AnswerRequest(leader.guildId, asked->id, context.userId, request.accepted && hasRoom))
        return {.status = false};
    if (request.accepted && hasRoom)
        leader.mates.OnPlayerJoined(leader.guildId, asked->userMsg.id);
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
    ExpectSound(guild);
    context.database.Ask("UPDATE guilds SET description = ?, guildType = ?, requiredLevel = ? WHERE id = ?",
                         {std::string_view(guild.description), guild.guildType, guild.requiredLevel, guild.id});
    return {};
}

// ---- Chat and help

SendChatMessageResponse Say(RequestContext& context, const SendChatMessageRequest& request) {
    Member me(context);
    ExpectClean(request.message, 1);
    GuildMessage message;
    message.chatMessage = {request.message};
    message = me.chat.Add(context.userId, std::move(message));
    me.mates.OnMessage(me.guildId, message);
    return {std::move(message)};
}

FetchRecentGuildMessagesResponse Fetch(RequestContext& context, const FetchRecentGuildMessagesRequest& request) {
    int64_t guildId = Guilds(context).GuildOf(context.userId);
    if (guildId == 0)
        return {.notMemberOfGuild = true};
    Mates(context).OnChatOpened(guildId, context.userId);
    return {GuildChat(context, guildId).FindSince(request.mostRecentTimestamp, context.userId)};
}

CreateDonationResponse AskForHelp(RequestContext& context, const CreateDonationRequest& request) {
    Member me(context);
    auto message = me.guilds.AskForHelp(me.guildId, context.userId, request.collectionDonation);
    me.mates.OnMessage(me.guildId, message);
    return {std::move(message)};
}

// If the request is already filled, returns it with its helpers.
SendDonationResponse Help(RequestContext& context, const SendDonationRequest& request) {
    Member me(context);
    auto asked = me.chat.Find(request.donationId);
    if (!asked || !(request.collectionDonation ? asked->collectionDonationMessage : asked->donationMessage))
        throw HttpError{404};
    if (asked->userMsg.id == context.userId)
        throw HttpError{403};
    auto helped = me.guilds.Help(me.guildId, *asked, context.userId);
    me.mates.OnHelped(me.guildId, helped, context.userId);
    return {std::move(helped)};
}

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
     MayRunTwice<&Edit>(), CountsEachTime<&Say>(), MayRunTwice<&Fetch>(), CountsEachTime<&AskForHelp>(), MayRunTwice<&Help>(),
     MayRunTwice<&ClaimGift>()});
}  // namespace
