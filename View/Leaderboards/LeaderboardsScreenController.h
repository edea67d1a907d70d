#pragma once

#include "Engine/Lists/Spool.h"
#include "Engine/Text/Label.h"
#include "Records/Leaderboards/LeaderboardMessages.h"
#include "View/Common/TabButton.h"
#include "View/Home/NavigationScreenView.h"
#include "View/Leaderboards/PinnedRow.h"

// The page with the leaderboards of players and teams.
class LeaderboardsScreenController : public NavigationScreenView {
public:
    Ref<TabButton> usersTab, teamsTab;
    Ref<TabButton> globalLeaderboardTab, countryLeaderboardTab, hallOfFameTab;
    Ref<Label> countryLabel;
    Ref<Spool> usersList;
    Ref<SceneObject> loadingCircle;
    Ref<PinnedRow> pinnedRow;
    TemplateRef userRenderer, teamRenderer, hallOfFameEntry;

private:
    enum class Scope : uint8_t { World, Country, HallOfFame };

    void OnStarted() override;
    void OnUpdate() override;
    void OnUsersClicked() { Choose(true, _scope); }
    void OnTeamClicked() { Choose(false, _scope); }
    void OnGlobalLeaderboardsClicked() { Choose(_isUsers, Scope::World); }
    void OnCountryLeaderboardsClicked() { Choose(_isUsers, Scope::Country); }
    void OnHallOfFameClicked();

    void Choose(bool isUsers, Scope scope);
    void ShowTabs(Scope scope);
    void UpdateList();
    void ShowPlayers(const std::vector<LeaderboardUser>& list, int32_t myPosition);

    bool _isUsers = true;
    Scope _scope = Scope::World;  // of the players; teams have no hall of fame

    // Copies of the model's lists. The rows point into them, and the model may change its lists before the page is updated.
    std::vector<LeaderboardUser> _users;
    std::vector<GuildInfo> _teams;
    std::vector<HallOfFameLeaderboardUser> _hallOfFame;
};
