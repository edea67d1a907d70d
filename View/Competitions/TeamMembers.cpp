#include "View/Competitions/TeamMembers.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Competitions/CompetitionLeaderboard.h"

#include <algorithm>

COMPONENT(TeamMembersList, VerticalSpoolWithMultipleRenderers, contributionRenderer)
COMPONENT(TeamMemberRenderer, CompetitionEntryRenderer)

namespace {
struct NeedContribution {};  // the item of the row that asks for help
}  // namespace

// Lists the members of the team with their points. Above those who have none yet, a row asks for help.
std::vector<std::any> TeamMembersList::CreateRows(const CompetitionRecord& record) {
    std::vector<std::any> rows;
    bool hasHelpRow = false;
    for (const LeaderboardUser* user : record.users) {
        if (user->points == 0 && !hasHelpRow) {
            rows.emplace_back(NeedContribution());
            hasHelpRow = true;
        }
        rows.emplace_back(user);
    }
    return rows;
}

std::string TeamMembersList::GetRendererForItem(const std::any& item, int) {
    return (std::any_cast<NeedContribution>(&item) ? contributionRenderer : rowTemplate).path;
}

int TeamMemberRenderer::Position() const {
    auto& users = Object().FindInAncestors<CompetitionLeaderboard>()->Record().users;
    auto user = std::find(users.begin(), users.end(), Player());
    return 1 + static_cast<int>(user - users.begin());
}

void TeamMemberRenderer::OnDataChanged() {
    CompetitionEntryRenderer::OnDataChanged();
    if (Player()->points == 0)
        prize->Show(nullptr);
}
