#pragma once

#include "View/Competitions/CompetitionEntryRenderer.h"

// Lists the members of the player's team, those with points first. A row that asks for help stands before the members without points.
class TeamMembersList : public VerticalSpoolWithMultipleRenderers {
public:
    TemplateRef contributionRenderer;

    static std::vector<std::any> RowsOf(const CompetitionRecord& record);

protected:
    std::string GetRendererForItem(const std::any& item, int index) override;
};

// A member in this list. The row that asks for help has no place, so the index of a row may differ from the place.
class TeamMemberRenderer : public CompetitionEntryRenderer {
private:
    int Position() const override;
    void OnDataChanged() override;
};
