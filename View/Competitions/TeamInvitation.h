#pragma once

#include "Model/Competitions/TeamCompetition.h"
#include "View/Competitions/CompetitionInvitation.h"

// Invites the player to a competition of teams. Players who have a team take part from then on; the button
// leads all others to the page of the teams.
class TeamInvitation : public CompetitionInvitation {
public:
    std::string findTeamTerm, findTeamButtonTerm;  // other texts for players without a team

protected:
    template <class T>
    static Ref<T> Open(std::string_view path, TeamCompetition& event, From from) {
        return CompetitionInvitation::Open<T>(path, event, from);
    }

    void OnStart() override;
    void Play() override;

private:
    TeamCompetition& Event() const { return static_cast<TeamCompetition&>(CompetitionInvitation::Event()); }
    bool MustJoinTeamFirst() const { return Event().IsUnlocked() && !TeamCompetition::HasTeam(); }
};
