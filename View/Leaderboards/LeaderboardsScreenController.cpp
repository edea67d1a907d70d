#include "View/Leaderboards/LeaderboardsScreenController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Features/Leaderboards/LeaderboardsModel.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

COMPONENT(LeaderboardsScreenController, NavigationScreenView, usersTab, teamsTab, globalLeaderboardTab, countryLeaderboardTab,
          hallOfFameTab, countryLabel, usersList, loadingCircle, pinnedRow, userRenderer, teamRenderer, hallOfFameEntry, OnUsersClicked,
          OnTeamClicked, OnGlobalLeaderboardsClicked, OnCountryLeaderboardsClicked, OnHallOfFameClicked)

static void Show(TabButton& tab, bool isSelected) {
    if (isSelected)
        tab.Select();
    else
        tab.Deselect();
}

// Shows the leaderboards, and updates them when new ones arrive or when the player changes the team.
void LeaderboardsScreenController::OnStarted() {
    auto& model = LeaderboardsModel::Instance();
    model.OnLeaderboardsFetched.Subscribe(*this, &LeaderboardsScreenController::UpdateList);
    model.OnMyEntriesUpdated.Subscribe(*this, &LeaderboardsScreenController::UpdateList);

    auto& guilds = GuildsModel::Instance();
    guilds.OnGuildJoined.Subscribe(*this, &LeaderboardsScreenController::UpdateList);
    guilds.OnGuildCreated.Subscribe(*this, &LeaderboardsScreenController::UpdateList);
    guilds.OnLeaveGuild.Subscribe(*this, &LeaderboardsScreenController::UpdateList);
    UpdateList();
}

// Shows the loading animation while the first lists of a new player or a new device are fetched.
void LeaderboardsScreenController::OnUpdate() {
    loadingCircle->SetActive(usersList->Items().empty() && LeaderboardsModel::Instance().IsFetching());
}

void LeaderboardsScreenController::OnHallOfFameClicked() {
    AnalyticsTracker::LogEvent("SelectedHallOfFame");
    Choose(true, Scope::HallOfFame);
}

// Shows the leaderboard of players or teams, of the world or the country, from its beginning.
void LeaderboardsScreenController::Choose(bool isUsers, Scope scope) {
    _isUsers = isUsers;
    _scope = scope;
    UpdateList();
    usersList->ShowItem(0);
}

// Marks the tabs that are selected. Teams have no hall of fame.
void LeaderboardsScreenController::ShowTabs(Scope scope) {
    Show(*usersTab, _isUsers);
    Show(*teamsTab, !_isUsers);
    Show(*globalLeaderboardTab, scope == Scope::World);
    Show(*countryLeaderboardTab, scope == Scope::Country);
    Show(*hallOfFameTab, scope == Scope::HallOfFame);
    hallOfFameTab->Object().SetActive(_isUsers);
}

// Shows the latest version of the selected leaderboard. The list stays where the player has scrolled it, because SetItems() keeps its
// offset: new versions may arrive at any moment.
void LeaderboardsScreenController::UpdateList() {
    auto& model = LeaderboardsModel::Instance();
    countryLabel->SetText(model.CountryName());

    auto scope = _scope;
    if (!_isUsers && scope == Scope::HallOfFame)
        scope = Scope::Country;  // teams have no hall of fame
    ShowTabs(scope);

    bool isWorld = scope == Scope::World;
    if (!_isUsers) {
        _teams = isWorld ? model.GlobalTeamLeaderboards() : model.CountryTeamLeaderboards();
        usersList->rowTemplate = teamRenderer;
        usersList->SetItems(ItemsOf<GuildInfo>(_teams));
        pinnedRow->Pin(-1);
    } else if (scope == Scope::HallOfFame) {
        _hallOfFame = model.HallOfFame();
        usersList->rowTemplate = hallOfFameEntry;
        usersList->SetItems(ItemsOf<LeaderboardUser>(_hallOfFame));
        pinnedRow->Pin(-1);
    } else if (isWorld) {
        ShowPlayers(model.GlobalLeaderboards(), model.GlobalPosition());
    } else {
        ShowPlayers(model.CountryLeaderboards(), model.LocalPosition());
    }
}

// If the player isn't in the list, adds the player's row at the end, with the place that the server knows.
void LeaderboardsScreenController::ShowPlayers(const std::vector<LeaderboardUser>& list, int32_t myPosition) {
    _users = list;
    // The player may have a row in several lists. These rows only differ in their place, which is replaced below.
    auto entries = LeaderboardsModel::Instance().MyEntries();
    if (auto* me = FindMe(_users)) {
        me->MyForcedPosition = -1;  // shows the place in this list
    } else if (!entries.empty() && myPosition > static_cast<int32_t>(_users.size())) {
        _users.push_back(*entries.front());
        _users.back().MyForcedPosition = myPosition;
    }

    usersList->rowTemplate = userRenderer;
    usersList->SetItems(ItemsOf<LeaderboardUser>(_users));
    pinnedRow->PinMe();
}
