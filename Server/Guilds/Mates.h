#pragma once

#include "Server/Guilds/Guilds.h"

// What an invented player does in a guild.
ENUM(MateDeed, int32_t, Chats,  // now and then, whatever comes to mind
     Says, Greets,
     Arrives,  // says the first words there
     Answers, Welcomes, Thanks, AsksForLives, AsksForShards, AsksToJoin, Helps,
     Gives,    // as owner of the Season Pass
     Decides,  // who may join
     LetsIn, Refuses,
     Grows,    // a guild that a player founded
     Joins, Leaves,
     Promotes,  // a player
     Demotes, Removes)

// "/control" says it: {"mate": {"does": "AsksForLives"}}
struct MateOrder {
    MateDeed does = MateDeed::Says;
    std::string text;     // what to say
    int64_t guildId = 0;  // 0: wherever players are, or wait to be let in
    int64_t about = 0;    // the player, or the chat's item; 0: whoever it may be
    RECORD(MateOrder, does, text, guildId, about)
};

// The invented players of a guild, as their mates see them. Whatever gives them a reason is planned at once, and follows from ids
// and moments alone. It happens when its time has come, or before anybody looks. Their words: MateLines.
class Mates {
public:
    explicit Mates(Question& question) : _question(question), _guilds(question), _present(question.now) {}

    bool HaveSomethingToDo() const;
    void CatchUp();
    void Obey(const MateOrder& order);  // throws JsonError when nobody could

    // What players do.
    void Meet(int64_t guildId, int64_t userId);               // has joined, or founded it
    void Notice(int64_t guildId, int64_t userId);             // looks into the chat
    void Hear(int64_t guildId, const GuildMessage& message);  // says or asks something
    void TakeHelp(int64_t guildId, const GuildMessage& request, int64_t helperId);

private:
    struct Deed {
        MateDeed does;
        int64_t guildId = 0, about = 0, mate = 0;  // 0: anybody
        std::string text;
    };
    void Plan(int64_t due, const Deed& deed);
    void PlanOnly(int64_t due, const Deed& deed);  // in place of others of its kind
    void PlanHelp(int64_t guildId, const GuildMessage& request);
    void Do(Deed deed);

    void Chat(const Deed& deed, const GuildInfo& guild);
    void Address(const Deed& deed, const GuildInfo& guild, const std::vector<std::string>& lines);
    void Answer(const Deed& deed, const GuildInfo& guild);
    void Ask(const Deed& deed);
    void Help(const Deed& deed, const GuildInfo& guild);
    std::vector<GuildMessage> FindOpenRequests(int64_t guildId) const;  // for help, of mates
    void EndOldRequests(int64_t guildId);
    void Decide(const Deed& deed, const GuildInfo& guild);
    void Grow(const GuildInfo& guild);
    void Join(const Deed& deed, const GuildInfo& guild);
    void Lead(const Deed& deed, const GuildInfo& guild);

    // Somebody who is awake, and another one than spoke last. 0: there is nobody.
    int64_t Pick(const Deed& deed, const GuildInfo& guild, const std::vector<int64_t>& except = {}) const;
    void Say(int64_t guildId, int64_t mate, const std::string& text, std::string_view line = {});
    // One of these that was never heard, or the longest time ago.
    void Speak(int64_t guildId, int64_t mate, const std::vector<std::string>& lines, std::string_view filling = {});
    bool IsWatched(int64_t guildId) const;

    Question& _question;
    Guilds _guilds;
    int64_t _present;  // the question's time goes back for what should have happened before
};
