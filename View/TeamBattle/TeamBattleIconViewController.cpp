#include "View/TeamBattle/TeamBattleIconViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/TeamBattle/TeamBattleModel.h"
#include "View/Home/HomeButton.h"
#include "View/Home/HomeScreenController.h"
#include "View/TeamBattle/TeamBattlePopups.h"

COMPONENT(TeamBattleIconViewController, CompetitionIcon)
HOME_BUTTON(TeamBattle, Left, 6)

int32_t TeamBattleIconViewController::ShownPosition() const { return TeamBattleModel::Instance().TeamPosition(); }
Competition& TeamBattleIconViewController::Event() const { return TeamBattleModel::Instance(); }
void TeamBattleIconViewController::OpenLeaderboard() { TeamBattleLeaderboardPopup::Show(); }
void TeamBattleIconViewController::OpenInvitation() { PlayTeamBattlePopup::Show(CompetitionInvitation::From::Home); }

static Routine ShowTeamBattle(Ref<HomeScreenController> home, HomeNews news) {
    co_await CompetitionIcon::HomeScreenFlow(home, news, home->leftColumn->FindAllBelow<TeamBattleIconViewController>(true).front());
}
HOME_STEP(TeamBattle, ShowTeamBattle)
