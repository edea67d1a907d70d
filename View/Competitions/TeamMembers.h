#pragma once

#include "View/Competitions/CompetitionEntryRenderer.h"

// Lists the members of the player's team. First come the members with points, then a row that asks for help, then the members without
// points.
class TeamMembersList : public VerticalSpoolWithMultipleRenderers {
public:
    TemplateRef contributionRenderer;

    static std::vector<std::any> CreateRows(const CompetitionRecord& record);

protected:
    std::string GetRendererForItem(const std::any& item, int index) override;
};

// A member's row in TeamMembersList. The row that asks for help has no place, so the index of a row may differ from the member's place.
class TeamMemberRenderer : public CompetitionEntryRenderer {
private:
    int Position() const override;
    void OnDataChanged() override;
};
