#include "View/TeamBattle/TeamBattleIconViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/TeamBattle/TeamBattleModel.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"
#include "View/TeamBattle/TeamBattlePopups.h"
#include "View/Tooltips/BonusEvent.h"

COMPONENT(TeamBattleIconViewController, CompetitionIcon)

int32_t TeamBattleIconViewController::ShownPosition() const { return TeamBattleModel::Instance().TeamPosition(); }
Competition& TeamBattleIconViewController::Event() const { return TeamBattleModel::Instance(); }
void TeamBattleIconViewController::OpenLeaderboard() { TeamBattleLeaderboardPopup::Show(); }
void TeamBattleIconViewController::OpenInvitation() { PlayTeamBattlePopup::Show(CompetitionInvitation::From::Home); }

static constexpr auto ShowTeamBattle = &CompetitionIcon::ShowAtHome<TeamBattleIconViewController>;
HOME_STEP(Earnings, ShowTeamBattle)
BONUS_EVENT(TeamBattle, "event_icon_team_battle", BonusEvent::BonusAndDifficulty, [] { return TeamBattleModel::Instance().IsJoined(); })
