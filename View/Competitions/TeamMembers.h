#pragma once

#include "View/Competitions/CompetitionEntryRenderer.h"

// The members of the own team, those who have helped first. Before the others stands a line that asks for help.
class TeamMembersList : public VerticalSpoolWithMultipleRenderers {
public:
    TemplateRef contributionRenderer;

    static std::vector<std::any> RowsOf(const CompetitionRecord& record);

protected:
    std::string GetRendererForItem(const std::any& item, int index) override;
};

// One of them. The line that asks for help has no place, so row and place may differ.
class TeamMemberRenderer : public CompetitionEntryRenderer {
private:
    int Position() const override;
    void OnDataChanged() override;
};
