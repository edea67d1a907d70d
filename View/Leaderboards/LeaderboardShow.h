#pragma once

#include "View/Leaderboards/PinnedRow.h"
#include "Records/Leaderboards/LeaderboardMessages.h"

// Behind ./play --show UI/LeaderboardShow: the rows of rankings with players of all sorts. Ours is pinned.
class LeaderboardShow : public Component {
public:
    Ref<Spool> players, fame, teams;
    Ref<PinnedRow> pinned;

private:
    void OnCreated() override;
    void OnDestroyed() override;

    User _me;
    const User* _realMe = nullptr;
    std::vector<LeaderboardUser> _players;
    std::vector<HallOfFameLeaderboardUser> _fame;
    std::vector<GuildInfo> _teams;
};
