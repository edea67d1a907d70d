#pragma once

#include "View/Leaderboards/LeaderboardEntryRenderer.h"

// A member in the list of a team. Its item is a `std::shared_ptr<GuildMemberInfo>`.
class GuildMemberEntry : public LeaderboardEntryRenderer {
public:
    Ref<Label> memberTypeLabel;  // for those who lead
    Ref<Label> helpsCountLabel;

private:
    void OnDataChanged() override;
    void OnClick() override;
    void OnUserProfileClicked();
};
