#pragma once

#include "View/Leaderboards/PinnedRow.h"
#include "Records/Leaderboards/LeaderboardMessages.h"

// Shows leaderboards with all kinds of players, for ./play --show UI/LeaderboardShow. The player's own row is pinned.
class LeaderboardShow : public Component {
public:
    Ref<Spool> players, fame, teams;
    Ref<PinnedRow> pinned;

private:
    void OnCreated() override;
    void OnDestroyed() override;

    User _me;
    const User* _originalUser = nullptr;
    std::vector<LeaderboardUser> _players;
    std::vector<HallOfFameLeaderboardUser> _fame;
    std::vector<GuildInfo> _teams;
};
