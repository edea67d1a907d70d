#pragma once

#include "Records/Leaderboards/LeaderboardMessages.h"
#include "Records/User/UserMessages.h"
#include "Utility/Time/Millis.h"

#include <map>

// What a place in the rankings rests on.
struct Standing {
    int64_t id = 0;
    int32_t points = 0, leaguePoints = 0;

    bool IsAbove(const Standing& other) const;
};

// The people of the local server, so that nobody plays alone: 5,000 invented players and their teams. They are computed, not
// stored: an id and a moment (in milliseconds since 1970, on the server's clock) give the same player in every run. Every hour
// somebody new takes the place of the oldest, in the team, too; who has gone can still be looked up. No event needs people of
// its own: their points are the levels that they won between two moments, times the event's own measure.
// How they are called and where they live stands in assets/Server/people.json.
class Population {
public:
    static constexpr int64_t FirstId = 1'000'000'000'000;  // real players never get there
    static constexpr int32_t JourneyLevels = 300;          // whoever has won them all plays on in the league

    struct TeamEntry {
        std::string name, description;
        bool refusesAll = false;
        RECORD(TeamEntry, name, description, refusesAll)
    };
    struct Country {
        std::string code, name;
        int32_t hoursAhead = 0;  // of UTC
        std::string names;       // which of them
        std::string language = "en";
        std::vector<TeamEntry> teams;
        RECORD(Country, code, name, hoursAhead, names, language, teams)
    };

    static const Population& Instance();
    static bool IsInvented(int64_t id) { return id >= FirstId; }
    static int64_t Came(int64_t id) { return (id - FirstId) * Millis::Hour; }  // from then on they can be found

    // As a row of a ranking. The own team says there what never changes: name, emblem, who may join.
    std::optional<LeaderboardUser> Find(int64_t id, int64_t time) const;
    std::optional<GetFullProfileResponse> FindProfile(int64_t id, int64_t time) const;
    int64_t LevelsWon(int64_t id, int64_t time) const;  // those of the league, too
    bool IsAwake(int64_t id, int64_t time) const;       // and still plays
    bool StillPlays(int64_t id, int64_t time) const;
    bool HasGone(int64_t id, int64_t time) const;       // somebody new has taken the place
    // Who plays on about there; for whoever has finished the journey, others who have. Another seed finds others.
    std::vector<int64_t> FindNear(int32_t wonLevels, size_t count, uint64_t seed, int64_t time) const;

    std::vector<Standing> Standings(int64_t time) const;  // of all, in no order
    std::vector<HallOfFameLeaderboardUser> HallOfFame(size_t count, int64_t time) const;

    std::optional<GuildInfo> FindTeam(int64_t teamId, int64_t time) const;
    const TeamEntry* FindTeamEntry(int64_t teamId) const;
    // Awake, in no team, and as far as that.
    std::vector<int64_t> FindWithoutTeam(std::string_view language, int32_t wonLevels, int64_t time) const;
    std::vector<GuildInfo> RankTeams(int64_t time) const;  // the best first, without their members

    const Country& FindCountry(std::string_view code) const;  // the first one for a code that isn't there
    const Country& CountryOf(int64_t id) const;
    const Country& CountryOfTeam(int64_t teamId) const;

private:
    struct Person;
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
        GuildInfo info;      // what never changes
        uint32_t share = 0;  // of its places that are taken, in percent
    };

    Population();

    int64_t Places() const { return static_cast<int64_t>(_teams.size()) * TeamPlaces; }
    int64_t Newest(int64_t time) const;
    bool Exists(int64_t id, int64_t time) const { return IsInvented(id) && id <= Newest(time); }
    size_t HomeOf(int64_t id) const;
    Person Meet(int64_t id) const;
    template <class Use>
    void ForAll(int64_t time, Use use) const;
    const Team* TeamOf(const Person& person, int64_t levelsWon) const;  // null: none yet
    User Describe(const Person& person, int64_t levelsWon, int64_t time) const;
    std::string MakeName(const Person& person) const;

    static constexpr int32_t TeamPlaces = 50;

    People _people;
    std::vector<Team> _teams;
};
