#pragma once

#include "Records/Leaderboards/LeaderboardMessages.h"
#include "Records/User/UserMessages.h"
#include "Utility/Time/Millis.h"

#include <map>
#include <memory>

// The values that decide a player's place in the rankings.
struct Standing {
    int64_t id = 0;
    int32_t points = 0, leaguePoints = 0;

    bool IsAbove(const Standing& other) const;
};

// The 5,000 invented players of the local server and their teams, so that players are never alone. They aren't stored but calculated: an
// id and a time (in milliseconds since 1970, on the server's clock) give the same player in every run. Every hour a new player replaces
// the oldest one, also in the team. Players who have left can still be looked up. Events use these players, too: each event calculates its
// points from the levels that a player wins between two times. Names and countries are in assets/Server/people.json.
class Population {
public:
    static constexpr int64_t FirstId = 1'000'000'000'000;  // all real players have lower ids
    static constexpr int32_t JourneyLevels = 300;          // number of levels; players who have won all of them continue in the league

    struct TeamEntry {
        std::string name, description;
        bool refusesAll = false;
        RECORD(TeamEntry, name, description, refusesAll)
    };
    struct Country {
        std::string code, name;
        int32_t hoursAhead = 0;  // time zone: hours ahead of UTC
        std::string names;       // key in People::names
        std::string language = "en";
        std::vector<TeamEntry> teams;
        RECORD(Country, code, name, hoursAhead, names, language, teams)
    };

    static const Population& Instance();
    // Reads the levels at which players unlock teams, the album and so on from events.json and login.json, so that invented players follow
    // the same rules as real ones. Called with each sync of the events, because developers can edit these files while the server runs.
    static void UpdateSettings();
    static bool IsInvented(int64_t id) { return id >= FirstId; }
    static int64_t JoinTime(int64_t id) { return (id - FirstId) * Millis::Hour; }  // when the player appears on the server

    // Returns the player as a row of a ranking. The player's team only has the values that never change:
    // name, emblem, and who can join.
    std::optional<LeaderboardUser> Find(int64_t id, int64_t time) const;
    std::optional<GetFullProfileResponse> FindProfile(int64_t id, int64_t time) const;
    int64_t LevelsWon(int64_t id, int64_t time) const;  // including levels of the league
    bool IsAwake(int64_t id, int64_t time) const;  // returns whether the player is awake and still plays
    bool StillPlays(int64_t id, int64_t time) const;
    bool HasAlbum(int64_t levelsWon) const;
    bool HasGone(int64_t id, int64_t time) const;  // returns whether a new player has taken this player's place
    // Returns active players who have won about as many levels, or who have finished the journey if wonLevels is that high.
    // Another seed finds other players.
    std::vector<int64_t> FindPlayersNearLevel(int32_t wonLevels, size_t count, uint64_t seed, int64_t time) const;

    std::vector<Standing> Standings(int64_t time) const;  // of all players, in no particular order
    std::vector<HallOfFameLeaderboardUser> HallOfFame(size_t count, int64_t time) const;

    std::optional<GuildInfo> FindTeam(int64_t teamId, int64_t time) const;
    const TeamEntry* FindTeamEntry(int64_t teamId) const;
    // Returns players who speak this language, are awake, have no team, and have won at least this many levels.
    std::vector<int64_t> FindWithoutTeam(std::string_view language, int32_t requiredLevel, int64_t time) const;
    std::vector<GuildInfo> RankTeams(int64_t time) const;  // the best team first, without members

    const Country& FindCountry(std::string_view code) const;  // returns the first country if the code is unknown
    const Country& CountryOf(int64_t id) const;
    const Country& CountryOfTeam(int64_t teamId) const;

private:
    struct Person;
    struct Settings;
    struct Names {
        std::vector<std::string> first, nicknames;
        RECORD(Names, first, nicknames)
    };
    struct People {
        std::vector<Country> countries;
        std::map<std::string, Names> names;
        RECORD(People, countries, names)
    };
    struct Team {
        const Country* country;
        const TeamEntry* entry;
        GuildInfo info;  // values that never change
        uint32_t percentFull = 0;  // how many of its places are taken, if all players have won enough levels to join
    };

    Population();
    static std::shared_ptr<const Settings> FindSettings(bool readAgain = false);

    int64_t CountCurrentPlayers() const { return static_cast<int64_t>(_teams.size()) * TeamPlaces; }  // the same number at all times
    int64_t NewestId(int64_t time) const;
    int64_t OldestId(int64_t time) const { return NewestId(time) - CountCurrentPlayers() + 1; }
    bool Exists(int64_t id, int64_t time) const { return IsInvented(id) && id <= NewestId(time); }
    size_t TeamIndexOf(int64_t id) const;
    Person GetPerson(int64_t id) const;
    template <class Use>
    void ForEachPerson(int64_t time, Use use) const;
    bool WillJoinTeam(const Person& person) const;
    const Team* TeamOf(const Person& person, int64_t levelsWon, const Settings& settings) const;  // null if the player has no team yet
    User Describe(const Person& person, int64_t levelsWon, int64_t time, const Settings& settings) const;
    std::string MakeName(const Person& person) const;

    static constexpr int32_t TeamPlaces = 50;

    People _people;
    std::vector<Team> _teams;
};
