#include "View/Competitions/TeamMembers.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Competitions/CompetitionLeaderboard.h"

#include <algorithm>

COMPONENT(TeamMembersList, VerticalSpoolWithMultipleRenderers, contributionRenderer)
COMPONENT(TeamMemberRenderer, CompetitionEntryRenderer)

namespace {
struct NeedContribution {};
}  // namespace

std::vector<std::any> TeamMembersList::RowsOf(const CompetitionRecord& record) {
    std::vector<std::any> rows;
    bool hasAsked = false;
    for (const LeaderboardUser* user : record.users) {
        if (user->points == 0 && !std::exchange(hasAsked, true))
            rows.emplace_back(NeedContribution());
        rows.emplace_back(user);
    }
    return rows;
}

std::string TeamMembersList::GetRendererForItem(const std::any& item, int) {
    return (std::any_cast<NeedContribution>(&item) ? contributionRenderer : rowTemplate).path;
}

int TeamMemberRenderer::Position() const {
    auto& users = Object().FindInAncestors<CompetitionLeaderboard>()->Record().users;
    return 1 + static_cast<int>(std::find(users.begin(), users.end(), Player()) - users.begin());
}

void TeamMemberRenderer::OnDataChanged() {
    CompetitionEntryRenderer::OnDataChanged();
    if (Player()->points == 0)
        prize->Show(nullptr);
}
