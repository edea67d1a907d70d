#pragma once

#include "Server/Guilds/Guilds.h"

// What an invented player (see Population) can do in a guild. The server's database contains the numbers: never change one.
ENUM(MateAction, int32_t,
     Chats = 0,  // now and then: writes, asks for help or sends a gift
     Says = 1, Greets = 2,
     Arrives = 3,  // writes the first message after joining
     Answers = 4, Welcomes = 5, Thanks = 6, AsksForLives = 7, AsksForShards = 8, AsksToJoin = 9, Helps = 10,
     Gives = 11,    // sends a gift to the other members, as owner of the Season Pass
     Decides = 12,  // answers requests to join the guild
     LetsIn = 13, Refuses = 14,
     Grows = 15,  // the guild gets a new member, if a player has founded it
     Joins = 16, Leaves = 17,
     Promotes = 18,  // makes a player a co-leader
     Demotes = 19, Removes = 20)

// A command for "/control" that lets an invented member act: {"mate": {"does": "AsksForLives"}}
struct MateOrder {
    MateAction does = MateAction::Says;
    std::string text;     // what to say
    int64_t guildId = 0;  // 0: all guilds that real players are in, or have asked to join
    int64_t about = 0;    // id of a player or of a chat message; 0: any
    RECORD(MateOrder, does, text, guildId, about)
};

// Lets the invented members of a guild act. They react to what players do there. Each reaction is planned at once and stored with its
// time. If a player has the game open, the reaction happens at that time, otherwise before the next request is answered. Reactions only
// depend on ids and times, so they are the same in each run. Their texts are in MateLines.
class Mates {
public:
    explicit Mates(RequestContext& context) : _context(context), _guilds(context), _requestTime(context.now) {}

    bool HasDueActions() const;
    void RunDueActions();
    void Execute(const MateOrder& order);  // throws JsonError if the order can't be carried out

    // Call these functions when a player does something:
    void OnPlayerJoined(int64_t guildId, int64_t userId);          // has joined or founded the guild
    void OnChatFetched(int64_t guildId, int64_t userId);           // has started the game, which fetches the chat
    void OnMessage(int64_t guildId, const GuildMessage& message);  // writes something, or asks for help or to join
    void OnHelped(int64_t guildId, const GuildMessage& request, int64_t helperId);

private:
    struct Action {
        MateAction does = MateAction::Chats;
        int64_t guildId = 0;
        int64_t targetId = 0;   // the player or the chat message that the action is for; 0 for any
        int64_t mateId = 0;     // the invented member who acts; 0 for any
        std::string text = {};  // what to say, if a developer has ordered it
    };
    void Plan(int64_t due, const Action& action);
    void ReplacePlan(int64_t due, const Action& action);  // replaces other plans of the same kind in this guild
    void PlanHelp(int64_t guildId, const GuildMessage& request);
    void RunAction(Action action);

    void ActInChat(const Action& action, const GuildInfo& guild);
    void PlanNextChat(int64_t guildId);
    void PlanFirstChat(int64_t guildId, bool isNewGuild);
    void SendLineToPlayer(const Action& action, const GuildInfo& guild, const std::vector<std::string>& lines);
    void AnswerMessage(const Action& action, const GuildInfo& guild);
    void AskForHelp(const Action& action);
    void HelpWithRequest(const Action& action, const GuildInfo& guild);
    std::vector<GuildMessage> FindOpenRequests(int64_t guildId) const;
    void EndOldRequests(int64_t guildId);
    void AnswerJoinRequests(const Action& action, const GuildInfo& guild);
    void GrowGuild(const GuildInfo& guild);
    void AddNewMate(const Action& action, const GuildInfo& guild);
    void ManageMembers(const Action& action, const GuildInfo& guild);

    int64_t PickMate(const Action& action, const GuildInfo& guild, const std::vector<int64_t>& except = {}) const;
    void SendChatMessage(int64_t guildId, int64_t mate, const std::string& text, std::string_view line = {});
    // `placeholderText` replaces the "{0}" in a line. Without such a text, only uses lines without "{0}".
    void SendOneLine(int64_t guildId, int64_t mate, const std::vector<std::string>& lines, std::string_view placeholderText = {});
    bool IsWatched(int64_t guildId) const;

    RequestContext& _context;
    Guilds _guilds;
    int64_t _requestTime;  // the time of the request; RunDueActions() sets the context's time back to when each action was due
};
