#include "View/TeamBattle/TeamBattleLeaderboardList.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/TeamBattle/TeamBattleModel.h"
#include "Utility/Words.h"
#include "View/Common/ShopUtil.h"
#include "View/Guilds/GuildInfoTooltip.h"
#include "View/TeamBattle/TeamBattlePopups.h"
#include "View/Tooltips/TooltipMessagePopup.h"

COMPONENT(TeamBattleLeaderboardList, TeamMembersList, teamRenderer)
COMPONENT(TeamBattleTeamRenderer, TeamLeaderboardEntry, pointsLabel, prize, OnRewardClick)

std::string TeamBattleLeaderboardList::GetRendererForItem(const std::any& item, int index) {
    bool isTeam = std::any_cast<const TeamBattleLeaderboardEntry*>(&item);
    return isTeam ? teamRenderer.path : TeamMembersList::GetRendererForItem(item, index);
}

// Shows a team with its points, and the prize for its place, which each of its members gets.
void TeamBattleTeamRenderer::OnDataChanged() {
    auto* team = DataAs<const TeamBattleLeaderboardEntry*>();
    if (!team)
        return;

    auto& entry = **team;
    UpdateGuildInfo(entry.guildInfo);
    pointsLabel->SetText(ShopUtil::GetCoinAmountLabel(entry.points));

    auto& battle = Object().FindInAncestors<TeamBattleLeaderboardPopup>()->Battle();
    auto teamPrize = TeamBattleModel::GetTeamRewardBasedOnPosition(battle, Index + 1);
    prize->Show(&teamPrize);
}

void TeamBattleTeamRenderer::OnClick() {
    auto* team = DataAs<const TeamBattleLeaderboardEntry*>();
    if (!team)
        return;
    GuildInfoTooltip::Show(std::make_shared<GuildInfo>((*team)->guildInfo), logoImage->Object(), TooltipPosition::Bottom);
}

void TeamBattleTeamRenderer::OnRewardClick() {
    TooltipMessagePopup::Show(prize->Object(), TooltipPosition::Top, Words::Translate("TeamBattle/team_reward_tooltip"));
}
