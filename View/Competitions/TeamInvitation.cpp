#include "View/Competitions/TeamInvitation.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Home/MainScreenController.h"

COMPONENT(TeamInvitation, CompetitionInvitation, findTeamTerm, findTeamButtonTerm)

void TeamInvitation::OnStart() {
    CompetitionInvitation::OnStart();
    if (MustJoinTeamFirst()) {
        description->SetTerm(findTeamTerm);
        lblPlay->SetTerm(findTeamButtonTerm);
    }
    Event().TryJoinIfNeeded();
}

void TeamInvitation::Play() {
    if (MustJoinTeamFirst())
        MainScreenController::Instance->NavigateToGuild();
    else
        CompetitionInvitation::Play();
}
