#pragma once

#include "View/Leaderboards/LeaderboardEntryRenderer.h"

// A member's row in the list of a team. Its data is a `std::shared_ptr<GuildMemberInfo>`.
class GuildMemberEntry : public LeaderboardEntryRenderer {
public:
    Ref<Label> memberTypeLabel;  // only for the leader and co-leaders
    Ref<Label> helpsCountLabel;

private:
    void OnDataChanged() override;
    void OnClick() override;
    void OnUserProfileClicked();
};
