#pragma once

#include "Model/Competitions/TeamCompetition.h"
#include "View/Competitions/CompetitionInvitation.h"

// Invites to something that one does with a team. Whoever has one takes part from then on; all others are led to the teams.
class TeamInvitation : public CompetitionInvitation {
public:
    std::string findTeamTerm, findTeamButtonTerm;  // in place of the others for those without a team

protected:
    template <class T>
    static Ref<T> Open(std::string_view path, TeamCompetition& event, From from) {
        return CompetitionInvitation::Open<T>(path, event, from);
    }

    void OnStart() override;
    void Play() override;

private:
    TeamCompetition& Event() const { return static_cast<TeamCompetition&>(CompetitionInvitation::Event()); }
    bool LeadsToTeams() const { return Event().IsUnlocked() && !TeamCompetition::HasTeam(); }
};
