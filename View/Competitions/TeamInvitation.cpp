#include "View/Competitions/TeamInvitation.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Home/MainScreenController.h"

COMPONENT(TeamInvitation, CompetitionInvitation, findTeamTerm, findTeamButtonTerm)

void TeamInvitation::OnStart() {
    CompetitionInvitation::OnStart();
    if (LeadsToTeams()) {
        description->SetTerm(findTeamTerm);
        lblPlay->SetTerm(findTeamButtonTerm);
    }
    Event().TryJoinIfNeeded();
}

void TeamInvitation::Play() {
    if (LeadsToTeams())
        MainScreenController::Instance->NavigateToGuild();
    else
        CompetitionInvitation::Play();
}
