#pragma once

#include "Model/BaseModel.h"
#include "Records/Leaderboards/LeaderboardMessages.h"
#include "Utility/Event.h"

// The rankings of players and teams, for the world and for the player's country, and the hall of fame. They all come in one answer, which
// is also stored on the device. A won level moves the player up at once, until the next answer brings the real place.
class LeaderboardsModel : public BaseModel<LeaderboardsModel> {
public:
    static constexpr std::string_view LeaderboardFetchKey = "LeaderboardsCache";
    static constexpr int64_t MinFetchPeriod = 300'000;

    Event<> OnLeaderboardsFetched{"leaderboards fetched"};
    Event<> OnMyEntriesUpdated{"own entries updated"};

    const std::vector<LeaderboardUser>& GlobalLeaderboards() const { return Lists().globalLeaderboards; }
    const std::vector<LeaderboardUser>& CountryLeaderboards() const { return Lists().countryLeaderboards; }
    const std::vector<GuildInfo>& GlobalTeamLeaderboards() const { return Lists().globalTeamLeaderboards; }
    const std::vector<GuildInfo>& CountryTeamLeaderboards() const { return Lists().countryTeamLeaderboards; }
    const std::vector<HallOfFameLeaderboardUser>& HallOfFame() const { return Lists().hallOfFame; }
    const std::string& CountryName() const { return Lists().countryName; }
    int32_t GlobalPosition() const { return Lists().globalPosition; }
    int32_t LocalPosition() const { return Lists().localPosition; }

    // Returns the player's rows in the lists of the world and the country. If the player is in neither list, returns the separate row
    // that the server has sent. Empty before the first answer.
    std::vector<LeaderboardUser*> MyEntries();
    void SortPlayerLeaderboards();

    RunningRoutine FetchLeaderboards();
    bool ShouldFetch() const;
    bool IsFetching() const { return _fetching.IsRunning(); }

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void Subscribe() override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void OnReturnFromBackground() override;

private:
    const LeaderboardData& Lists() const;
    void InitializeData(LeaderboardData data);
    void SaveToDevice() const;  // stores the lists on the device
    Routine Fetch();
    void MoveUp();

    std::optional<LeaderboardData> _leaderboard;
    int64_t _lastFetchedTimestamp = 0;
    RunningRoutine _fetching;
};
