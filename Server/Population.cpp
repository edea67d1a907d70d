#include "Server/Population.h"

#include "Server/LiveEvents.h"
#include "Server/Messages/Users.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Random/Random.h"
#include "Utility/Resources.h"
#include "Utility/Time/Millis.h"

#include <algorithm>
#include <array>
#include <mutex>

namespace {
constexpr int64_t AwakeTimePerDay = 15 * Millis::Hour;  // how long players are awake per day
// Leagues last a week and seasons four weeks, both counted from Monday, 2024-01-01. This is the start of a season that is so long ago that
// all players have come later.
constexpr int64_t FirstMonday = 19'723 * Millis::Day - 705 * 4 * Millis::Week;
constexpr int32_t Never = INT32_MAX;  // an unlock level that no player reaches

int64_t MondayBefore(int64_t time) { return time - (time - FirstMonday) % Millis::Week; }

// In the rankings, points are won levels of the journey. Levels of the league aren't included.
int32_t CountJourneyLevels(int64_t levelsWon) { return static_cast<int32_t>(std::min<int64_t>(levelsWon, Population::JourneyLevels)); }

// Returns the points for this many levels of the league. Of eight levels, five are regular, two are hard and one is extra hard.
int32_t CountLeaguePoints(int64_t levels) {
    constexpr int32_t PointsForFirstLevels[] = {0, 1, 2, 5, 6, 7, 10, 11};  // of the next eight levels
    return static_cast<int32_t>(levels / 8 * 16 + PointsForFirstLevels[levels % 8]);
}

// Returns the first letter of a name, such as "É" for "Émile". Returns nothing for Japanese names, which aren't abbreviated like that.
std::string_view Initial(std::string_view name) {
    auto firstByte = static_cast<unsigned char>(name.front());
    if (firstByte < 0x80)
        return name.substr(0, 1);
    bool hasTwoBytes = firstByte < 0xE0;  // a Latin letter with an accent, in UTF-8
    return name.substr(0, hasTwoBytes ? 2 : 0);
}

// The statistics of a profile page that Person::RandomShare() calculates. It chooses the random bits by the number of the value, so never
// change one.
enum class Statistic : int32_t {
    FirstWins = 1,
    LongestStreak = 2,
    SavedCards = 3,
    HelpsMade = 4,
    HelpsReceived = 5,
    TokensDonated = 6,
    SetsCompleted = 7
};

// A competition whose first places count for the hall of fame.
struct Contest {
    int32_t HallOfFameLeaderboardUser::*firstPlaces;  // the member that counts them
    const char* event;       // its name in events.json
    const char* entry = "";  // the name of its entry there; needed only if the event has several
};
// Keep the order: it decides which of these contests suit an invented player.
constexpr Contest contests[] = {
    {&HallOfFameLeaderboardUser::cupWon, "solitaireCup", "cup"},
    {&HallOfFameLeaderboardUser::perfumeWon, "solitaireCup", "jar"},
    {&HallOfFameLeaderboardUser::gardenLeagueWon, "solitaireLeague"},
    {&HallOfFameLeaderboardUser::luckyGuessWon, "luckyGuess"},
    {&HallOfFameLeaderboardUser::carRaceWon, "carRace"},
    {&HallOfFameLeaderboardUser::cookieRushWon, "cookieRush"},
    {&HallOfFameLeaderboardUser::blackJackWon, "blackJack"},
    {&HallOfFameLeaderboardUser::walkingPathWon, "walkingPath"},
};

// When players can take part in an event, and how often it takes place: `runs` times in `days` days.
struct Schedule {
    int32_t unlockLevel = Never, runs = 0;
    int64_t days = 1;
};

// Returns when an event of the calendar takes place. If the calendar doesn't have it, or hides it from players, none of them unlocks it.
Schedule FindSchedule(const LiveEvents::EventCalendar& calendar, const std::string& event, std::string_view entryName = "") {
    auto entries = calendar.find(event);
    auto index = entries == calendar.end() ? std::nullopt : FindEntry(entries->second, entryName);
    if (!index || !entries->second[*index].record.IsObject())
        return {};

    auto& entry = entries->second[*index];
    return {entry.UnlockLevel(), entry.times, int64_t{entry.days} * entry.times + entry.pause};
}
}  // namespace

// What invented players have in common with real ones. Unlock levels are numbers of won levels.
struct Population::Settings {
    int32_t teamsUnlockLevel, seasonPassUnlockLevel, albumUnlockLevel;
    std::array<Schedule, std::size(contests)> schedules;  // of the contests

    Settings() {
        auto calendar = LiveEvents::FindCalendar();
        teamsUnlockLevel = ReadLoginSettings().dynSett.guildUnlockLevel;
        seasonPassUnlockLevel = FindSchedule(*calendar, "battlePass").unlockLevel;
        // The album's unlockLevel is the level that the player plays next. All other unlock levels here are numbers of won levels.
        albumUnlockLevel = FindSchedule(*calendar, "puzzleCollection").unlockLevel - 1;
        for (size_t i = 0; i < schedules.size(); ++i)
            schedules[i] = FindSchedule(*calendar, contests[i].event, contests[i].entry);
    }

    // Returns how many levels a player must have won to join this team.
    int32_t JoinLevelOf(const GuildInfo& team) const { return std::max(teamsUnlockLevel, team.requiredLevel); }
};

bool Standing::IsAbove(const Standing& other) const {
    if (points != other.points)
        return points > other.points;
    return leaguePoints != other.leaguePoints ? leaguePoints > other.leaguePoints : id < other.id;
}

struct Population::Person {
    int64_t id = 0, joinTime = 0, leaveTime = 0;
    int64_t firstMorning = 0;  // when the player begins to play
    size_t teamIndex = 0;  // the team to which the place of the player belongs
    int32_t levelsPerDay = 0;
    int32_t lastLevel = 0;     // number of won levels after which the player stops; JourneyLevels or more: never
    uint64_t randomBits = 0;       // random bits that decide everything else

    bool HasStopped(int64_t levelsWon) const { return lastLevel < JourneyLevels && levelsWon >= lastLevel; }
    bool IsAwake(int64_t time) const {
        return time >= firstMorning && time < leaveTime && (time - firstMorning) % Millis::Day < AwakeTimePerDay;
    }

    // Returns how long the player has played before this day, in thousandths of an average day. Each day is between half as long and
    // one and a half times as long as the average.
    int64_t PlayedUntilDay(int64_t day) const {
        if (day == 0)
            return 0;
        FreeRandom random(randomBits + static_cast<uint64_t>(day));
        int64_t difference = static_cast<int64_t>(random.Next() % 500) - 250;
        return day * 1000 + difference;
    }

    // Returns how many levels the player has won until this time. The levels of a day are spread evenly over the hours when the player is
    // awake.
    int64_t LevelsWon(int64_t time) const {
        int64_t sinceFirstMorning = std::min(time, leaveTime) - firstMorning;
        if (sinceFirstMorning < 0)
            return 0;

        int64_t day = sinceFirstMorning / Millis::Day;
        int64_t awakeToday = std::min(sinceFirstMorning % Millis::Day, AwakeTimePerDay);
        int64_t playedBefore = PlayedUntilDay(day);  // in thousandths of a day
        int64_t playedToday = (PlayedUntilDay(day + 1) - playedBefore) * awakeToday / AwakeTimePerDay;
        int64_t levels = (playedBefore + playedToday) * levelsPerDay / 1000;
        return HasStopped(levels) ? lastLevel : levels;
    }

    // Returns the points that the player has won in the league since the Monday before `time`.
    int32_t LeaguePoints(int64_t levelsWon, int64_t time) const {
        if (levelsWon <= JourneyLevels)
            return 0;
        int64_t before = LevelsWon(MondayBefore(std::min(time, leaveTime)));
        return CountLeaguePoints(levelsWon) - CountLeaguePoints(std::min(levelsWon, std::max<int64_t>(before, JourneyLevels)));
    }

    // Returns how often the player has won the contest with this index in `contests`. The time since the player unlocked it is estimated
    // from the number of levels won since then.
    int32_t CountFirstPlaces(size_t contestIndex, int64_t levelsWon, const Settings& settings) const {
        auto& schedule = settings.schedules[contestIndex];
        if (levelsWon <= schedule.unlockLevel)
            return 0;

        int64_t luck = static_cast<int64_t>(randomBits >> 8 & 0xff);
        int64_t talent = luck * luck * luck >> 16;  // only few players have much talent
        int64_t talentForContest = static_cast<int64_t>(randomBits >> (16 + 4 * contestIndex) & 0xf);
        // The chance to win, in 300ths: at least two thirds of the talent, and more in contests that suit the player. The talent is below
        // 256, so that even the best players don't win every contest.
        int64_t chance = talent * (32 + talentForContest) / 48;
        int64_t levelsSince = levelsWon - schedule.unlockLevel;
        return static_cast<int32_t>(levelsSince * schedule.runs * chance / (schedule.days * 300 * levelsPerDay));
    }

    int32_t HelpsMade(int64_t levelsWonInTeam) const { return RandomShare(levelsWonInTeam, Statistic::HelpsMade, 0, 70); }

    // Returns a number for the player's statistics, which grows with the won levels: between minPercent and maxPercent of them. Each
    // statistic uses other random bits, so that a player who is good at one thing isn't good at all.
    int32_t RandomShare(int64_t levels, Statistic statistic, int64_t minPercent, int64_t maxPercent) const {
        constexpr int64_t LargestDraw = 0x3f;
        int64_t draw = static_cast<int64_t>(randomBits >> (6 * static_cast<int32_t>(statistic))) & LargestDraw;
        int64_t percentage = minPercent + draw * (maxPercent - minPercent) / LargestDraw;
        return static_cast<int32_t>(levels * percentage / 100);
    }
};

const Population& Population::Instance() {
    static const Population population;
    return population;
}

// Returns the settings of the invented players. Reads the files only the first time, or if `readAgain` is true, because one ranking calls
// this function hundreds of times.
std::shared_ptr<const Population::Settings> Population::FindSettings(bool readAgain) {
    static std::mutex mutex;
    static std::shared_ptr<const Settings> settings;
    std::lock_guard lock(mutex);
    if (!settings || readAgain)
        settings = std::make_shared<const Settings>();
    return settings;
}

void Population::UpdateSettings() { FindSettings(/*readAgain=*/true); }

bool Population::HasAlbum(int64_t levelsWon) const { return levelsWon >= FindSettings()->albumUnlockLevel; }

// Reads the names, countries and teams of the invented players from people.json.
Population::Population() {
    auto text = FileUtils::ReadFromFile(Resources::Folder() + "/Server", "people.json").value_or("{}");
    FromJson(Json::Parse(text), _people, {.refuseUnknown = true});

    for (auto& country : _people.countries) {
        auto names = _people.names.find(country.names);
        if (names == _people.names.end() || names->second.first.empty() || names->second.nicknames.empty())
            throw JsonError(Compose("first names and nicknames are missing for ", country.code));

        for (auto& entry : country.teams) {
            auto number = static_cast<int32_t>(_teams.size());
            auto& team = _teams.emplace_back();
            team.country = &country;
            team.entry = &entry;
            team.percentFull = 60 + static_cast<uint32_t>(number) * 37 % 39;  // between 60 and 98
            team.info.id = FirstId + number;
            team.info.name = entry.name;
            team.info.description = entry.description;
            team.info.logo = Compose("emblem_", 1 + number * 4 % 9);
            team.info.guildType = number % 3 == 2 ? 2 : 1;  // every third team is private
            team.info.requiredLevel = number % 2 == 0 ? 0 : 50 * (1 + number / 2 % 5);
            team.info.maxCapacity = TeamPlaces;
        }
    }

    if (_teams.empty())
        throw JsonError("no country has a team");
}

int64_t Population::NewestId(int64_t time) const { return FirstId + std::max(time / Millis::Hour, CountCurrentPlayers()); }

// Players who appear one after the other get different teams.
size_t Population::TeamIndexOf(int64_t id) const {
    constexpr size_t Prime = 7'561;
    return static_cast<size_t>(id - FirstId) * Prime % _teams.size();
}

// Calculates the values of an invented player that never change. Every hour a new player replaces the oldest one, so each of them stays for
// as many hours as there are players.
Population::Person Population::GetPerson(int64_t id) const {
    Person person;
    person.id = id;
    person.joinTime = JoinTime(id);
    person.leaveTime = person.joinTime + CountCurrentPlayers() * Millis::Hour;
    person.teamIndex = TeamIndexOf(id);

    // Keep the order of these random draws: the same id must always give the same player.
    FreeRandom random(static_cast<uint64_t>(id));
    person.randomBits = random.Next();
    int64_t speed = random.Range(0, 1000);
    person.levelsPerDay = static_cast<int32_t>(2 + speed * speed * 19 / 1'000'000);

    // The player gets up between six and ten o'clock, and begins to play on the next morning.
    auto& team = _teams[person.teamIndex];
    int64_t getsUpAt = (6 - team.country->hoursAhead) * Millis::Hour + random.Range(0, 240) * Millis::Minute;
    person.firstMorning = person.joinTime + ((getsUpAt - person.joinTime) % Millis::Day + Millis::Day) % Millis::Day;

    // Most players stop playing at some level. Those whose last level would come after the end of the journey never stop.
    constexpr int32_t LastLevelRange = JourneyLevels + 35;
    // There should be players on every level. Multiples of this number (2^32 divided by the golden ratio) are spread evenly below 2^32.
    constexpr uint32_t GoldenShare = 2'654'435'769;
    auto distributed = static_cast<int64_t>(static_cast<uint32_t>(id) * GoldenShare);
    int64_t minLevel = WillJoinTeam(person) ? team.info.requiredLevel : 0;  // members have at least the required level of their team
    person.lastLevel = static_cast<int32_t>(minLevel + 1 + (distributed * (LastLevelRange - minLevel) >> 32));
    return person;
}

// Each player has a place in a team. But some players never take it, so that each team has free places.
bool Population::WillJoinTeam(const Person& person) const { return person.randomBits % 100 < _teams[person.teamIndex].percentFull; }

// Returns the team that the player has joined. Returns null if the player hasn't won enough levels for it yet, or never joins a team.
const Population::Team* Population::TeamOf(const Person& person, int64_t levelsWon, const Settings& settings) const {
    auto& team = _teams[person.teamIndex];
    return WillJoinTeam(person) && levelsWon >= settings.JoinLevelOf(team.info) ? &team : nullptr;
}

// Returns a name that a player could have chosen: a first name or a nickname, often with an initial or a number, such as "Emma", "Emma K",
// "Emma 27" or "Emma27".
std::string Population::MakeName(const Person& person) const {
    auto& names = _people.names.at(_teams[person.teamIndex].country->names);
    FreeRandom random(person.randomBits);
    int style = random.Range(0, 10);  // 0 to 6: a first name, 7 to 9: a nickname
    bool isFirstName = style < 7;
    auto& name = random.Pick(isFirstName ? names.first : names.nicknames);
    int number = random.Range(21, 68);

    bool isNameOnly = style == 0 || style == 7;
    if (isNameOnly)
        return name;

    bool hasInitial = style < 5;
    if (hasInitial) {  // except for Japanese names, which get a number instead
        auto initial = Initial(random.Pick(names.first));
        if (!initial.empty())
            return Compose(name, ' ', initial);
    }

    bool hasSpace = style < 6;
    return hasSpace ? Compose(name, ' ', number) : Compose(name, number);
}

// Returns the player as others see it: name, profile picture, frame, badge and team. Badge and Season Pass are only for players who have
// won enough levels.
User Population::Describe(const Person& person, int64_t levelsWon, int64_t time, const Settings& settings) const {
    FreeRandom random(~person.randomBits);  // other random numbers than for the name
    User user;
    user.id = person.id;
    user.username = MakeName(person);
    constexpr int32_t NoPicture = 0, DefaultFrame = 1;
    user.imgId = random.Range(0, 15) == 0 ? NoPicture : random.Range(1, 13);
    user.frameId = random.Range(0, 2) == 0 ? DefaultFrame : random.Range(1, 8);

    int32_t badge = random.Range(1, 20);
    if (badge <= 8 && levelsWon >= settings.albumUnlockLevel)
        user.badgeId = badge;

    bool buysSeasonPass = random.Range(0, 7) == 0;
    if (buysSeasonPass && levelsWon >= settings.seasonPassUnlockLevel) {
        user.battlePassEndTimestamp = time + 4 * Millis::Week - (time - FirstMonday) % (4 * Millis::Week);
        if (random.Range(0, 5) > 0)
            user.frameId = User::BattlePassFrame;
    }

    auto* team = TeamOf(person, levelsWon, settings);
    if (team && time < person.leaveTime)
        user.myGuild = std::make_shared<GuildInfo>(team->info);
    return user;
}

std::optional<LeaderboardUser> Population::Find(int64_t id, int64_t time) const {
    if (!Exists(id, time))
        return std::nullopt;
    auto person = GetPerson(id);
    int64_t levelsWon = person.LevelsWon(time);
    return LeaderboardUser{Describe(person, levelsWon, time, *FindSettings()), CountJourneyLevels(levelsWon),
                           person.LeaguePoints(levelsWon, time)};
}

int64_t Population::LevelsWon(int64_t id, int64_t time) const { return Exists(id, time) ? GetPerson(id).LevelsWon(time) : 0; }

bool Population::IsAwake(int64_t id, int64_t time) const { return StillPlays(id, time) && GetPerson(id).IsAwake(time); }

bool Population::StillPlays(int64_t id, int64_t time) const {
    if (!Exists(id, time) || HasGone(id, time))
        return false;
    auto person = GetPerson(id);
    return !person.HasStopped(person.LevelsWon(time));
}

bool Population::HasGone(int64_t id, int64_t time) const { return id < OldestId(time); }

// Returns what the profile page shows about an invented player. The statistics aren't real, but fit the number of won levels.
std::optional<GetFullProfileResponse> Population::FindProfile(int64_t id, int64_t time) const {
    auto row = Find(id, time);
    if (!row)
        return std::nullopt;

    auto person = GetPerson(id);
    int64_t levelsWon = person.LevelsWon(time);
    GetFullProfileResponse profile;
    profile.user = row->userMsg;
    profile.registrationTimestamp = person.joinTime;
    profile.userJourneyLevel = row->points + 1;  // the next level; the points are the won levels of the journey, without the league

    // For example, the player has won between 45 and 85 percent of the levels at the first attempt.
    auto& stats = profile.stats;
    stats.wins = static_cast<int32_t>(levelsWon);
    stats.firstWins = person.RandomShare(levelsWon, Statistic::FirstWins, 45, 85);
    // The longest streak grows only during the first 600 won levels.
    stats.longestStreak = std::min(stats.wins, 2 + person.RandomShare(std::min<int64_t>(levelsWon, 600), Statistic::LongestStreak, 3, 9));
    stats.savedCards = person.RandomShare(levelsWon, Statistic::SavedCards, 250, 700);

    auto settings = FindSettings();
    auto* team = TeamOf(person, levelsWon, *settings);
    int64_t wonInTeam = team ? levelsWon - settings->JoinLevelOf(team->info) : 0;
    stats.helpsMade = person.HelpsMade(wonInTeam);
    stats.helpsReceived = person.RandomShare(wonInTeam, Statistic::HelpsReceived, 10, 70);
    stats.tokensDonated = person.RandomShare(wonInTeam, Statistic::TokensDonated, 0, 150);

    constexpr int32_t SetsPerAlbum = 12, WeeksPerAlbum = 8;
    int64_t weeks = (std::min(time, person.leaveTime) - person.joinTime) / Millis::Week;
    auto maxSets = static_cast<int32_t>(weeks * SetsPerAlbum / WeeksPerAlbum);
    int64_t wonWithAlbum = std::max<int64_t>(0, levelsWon - settings->albumUnlockLevel);
    stats.setsCompleted = std::min(person.RandomShare(wonWithAlbum, Statistic::SetsCompleted, 3, 9), maxSets);
    stats.albumsCompleted = stats.setsCompleted / SetsPerAlbum;

    bool isInLeague = levelsWon > JourneyLevels;
    if (!isInLeague)
        return profile;

    // Of all contests, the profile only shows the first places in the Garden League.
    for (size_t i = 0; i < std::size(contests); ++i)
        if (contests[i].firstPlaces == &HallOfFameLeaderboardUser::gardenLeagueWon)
            stats.gardenLeagueWon = person.CountFirstPlaces(i, levelsWon, *settings);

    // The league begins anew each week. Add up the points of all weeks, from the last one back to the first.
    int64_t weekEnd = std::min(time, person.leaveTime);
    while (weekEnd > person.joinTime) {
        int32_t points = person.LeaguePoints(person.LevelsWon(weekEnd), weekEnd);
        stats.totalGardenLeaguePoints += points;
        stats.maxGardenLeaguePoints = std::max(stats.maxGardenLeaguePoints, points);
        weekEnd = MondayBefore(weekEnd) - 1;
    }
    profile.gardenLeagueUser = std::move(row);
    return profile;
}

// Calls `use` for all current players, from the oldest to the newest.
template <class Use>
void Population::ForEachPerson(int64_t time, Use use) const {
    int64_t newest = NewestId(time);
    for (int64_t id = OldestId(time); id <= newest; ++id) {
        auto person = GetPerson(id);
        use(person, person.LevelsWon(time));
    }
}

std::vector<Standing> Population::Standings(int64_t time) const {
    std::vector<Standing> standings;
    standings.reserve(static_cast<size_t>(CountCurrentPlayers()));
    ForEachPerson(time, [&](auto& person, int64_t levelsWon) {
        standings.push_back({person.id, CountJourneyLevels(levelsWon), person.LeaguePoints(levelsWon, time)});
    });
    return standings;
}

// Returns opponents for a player who has won this many levels. They still play, and have won about as many levels. A player who has
// finished the journey only gets opponents who have finished it, too.
std::vector<int64_t> Population::FindPlayersNearLevel(int32_t wonLevels, size_t count, uint64_t seed, int64_t time) const {
    constexpr int32_t Blur = 20;  // in levels: the seed decides between players whose distance differs by less than this
    std::vector<std::pair<int32_t, int64_t>> idsByDistance;
    FreeRandom random(seed);
    ForEachPerson(time, [&](auto& person, int64_t levelsWon) {
        bool isTooFarBehind = wonLevels >= JourneyLevels && levelsWon < JourneyLevels;
        if (person.HasStopped(levelsWon) || isTooFarBehind)
            return;
        int32_t distance = std::abs(CountJourneyLevels(levelsWon) - std::min(wonLevels, JourneyLevels));
        idsByDistance.emplace_back(distance + random.Range(0, Blur), person.id);
    });
    std::sort(idsByDistance.begin(), idsByDistance.end());
    idsByDistance.resize(std::min(count, idsByDistance.size()));

    std::vector<int64_t> ids;
    for (auto& [distance, id] : idsByDistance)
        ids.push_back(id);
    return ids;
}

// Returns the players with the most first places in competitions. Their points are the sum of all first places.
std::vector<HallOfFameLeaderboardUser> Population::HallOfFame(size_t count, int64_t time) const {
    auto settings = FindSettings();
    std::vector<Standing> standings;
    ForEachPerson(time, [&](auto& person, int64_t levelsWon) {
        Standing standing{person.id};
        for (size_t i = 0; i < std::size(contests); ++i)
            standing.points += person.CountFirstPlaces(i, levelsWon, *settings);
        if (standing.points > 0)
            standings.push_back(standing);
    });

    std::sort(standings.begin(), standings.end(), [](auto& a, auto& b) { return a.IsAbove(b); });
    standings.resize(std::min(count, standings.size()));

    std::vector<HallOfFameLeaderboardUser> rows;
    for (auto& standing : standings) {
        auto person = GetPerson(standing.id);
        int64_t levelsWon = person.LevelsWon(time);
        auto& row = rows.emplace_back();
        row.userMsg = Describe(person, levelsWon, time, *settings);
        row.points = standing.points;
        for (size_t i = 0; i < std::size(contests); ++i)
            row.*contests[i].firstPlaces = person.CountFirstPlaces(i, levelsWon, *settings);
    }
    return rows;
}

const Population::TeamEntry* Population::FindTeamEntry(int64_t teamId) const {
    bool exists = teamId >= FirstId && teamId < FirstId + static_cast<int64_t>(_teams.size());
    return exists ? _teams[static_cast<size_t>(teamId - FirstId)].entry : nullptr;
}

// Returns the role of a team's first, second or later member: the first one is the leader, and the next two are co-leaders.
static int32_t MemberTypeOf(size_t number) {
    if (number == 1)
        return GuildMemberType::Leader;
    return number <= 3 ? GuildMemberType::CoLeader : GuildMemberType::Member;
}

// Returns an invented team with its members, sorted by how long they have played the game, the longest first. Each invented player belongs
// to a team from the start, but only joins it after winning enough levels. Some never join.
std::optional<GuildInfo> Population::FindTeam(int64_t teamId, int64_t time) const {
    if (!FindTeamEntry(teamId))
        return std::nullopt;
    auto teamIndex = static_cast<size_t>(teamId - FirstId);
    auto team = _teams[teamIndex].info;
    auto settings = FindSettings();

    // The ids of the players who belong to the same team have a fixed distance. Begin with the oldest of the current players.
    auto idDistance = static_cast<int64_t>(_teams.size());
    int64_t newest = NewestId(time);
    int64_t id = OldestId(time);
    while (TeamIndexOf(id) != teamIndex)
        ++id;
    for (; id <= newest; id += idDistance) {
        auto person = GetPerson(id);
        int64_t levelsWon = person.LevelsWon(time);
        if (!TeamOf(person, levelsWon, *settings))
            continue;

        auto& member = team.members.emplace_back();
        member.memberType = MemberTypeOf(team.members.size());
        member.userMsg = Describe(person, levelsWon, time, *settings);
        member.userMsg.myGuild.reset();  // the id is enough: without this, each member would contain a description of the team
        member.myGuildId = teamId;
        member.points = CountJourneyLevels(levelsWon);
        member.donations = person.HelpsMade(levelsWon - settings->JoinLevelOf(team));
        team.trophies += member.points;
    }
    team.capacity = static_cast<int32_t>(team.members.size());  // the current number of members
    return team;
}

// Returns players without a team who speak this language and have won at least `requiredLevel` levels.
std::vector<int64_t> Population::FindWithoutTeam(std::string_view language, int32_t requiredLevel, int64_t time) const {
    auto settings = FindSettings();
    int32_t minLevels = std::max(settings->teamsUnlockLevel, requiredLevel);
    std::vector<int64_t> found;
    ForEachPerson(time, [&](auto& person, int64_t levelsWon) {
        // Each person comes from the country of a team, but may never join this team.
        bool speaksLanguage = _teams[person.teamIndex].country->language == language;
        bool hasTeam = TeamOf(person, levelsWon, *settings);
        if (speaksLanguage && levelsWon >= minLevels && !hasTeam && !person.HasStopped(levelsWon) && person.IsAwake(time))
            found.push_back(person.id);
    });
    return found;
}

// Returns all invented teams, the best one first. Counts their members and points, but doesn't list the members.
std::vector<GuildInfo> Population::RankTeams(int64_t time) const {
    std::vector<GuildInfo> teams;
    for (auto& team : _teams)
        teams.push_back(team.info);

    auto settings = FindSettings();
    ForEachPerson(time, [&](auto& person, int64_t levelsWon) {
        if (!TeamOf(person, levelsWon, *settings))
            return;
        auto& team = teams[person.teamIndex];
        ++team.capacity;  // the current number of members
        team.trophies += CountJourneyLevels(levelsWon);
    });

    std::sort(teams.begin(), teams.end(),
              [](auto& a, auto& b) { return a.trophies != b.trophies ? a.trophies > b.trophies : a.id < b.id; });
    return teams;
}

const Population::Country& Population::FindCountry(std::string_view code) const {
    auto found = std::find_if(_people.countries.begin(), _people.countries.end(), [&](auto& country) { return country.code == code; });
    return found == _people.countries.end() ? _people.countries.front() : *found;
}

const Population::Country& Population::CountryOf(int64_t id) const { return *_teams[TeamIndexOf(id)].country; }

const Population::Country& Population::CountryOfTeam(int64_t teamId) const {
    return *_teams.at(static_cast<size_t>(teamId - FirstId)).country;
}
