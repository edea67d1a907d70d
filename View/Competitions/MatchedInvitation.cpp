#include "View/Competitions/MatchedInvitation.h"

#include "View/Competitions/MatchedCompetitionIcon.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

void MatchedInvitation::OnStart() {
    CompetitionInvitation::OnStart();
    if (Event().IsUnlocked())
        Event().OnSeen();
    if (Event().IsJoined())
        lblPlay->SetTerm("btn_play");
}

void MatchedInvitation::Play() {
    if (Event().Stage() == CompetitionStage::Offered)
        MatchedCompetitionIcon::Join(Event(), MatchedCompetitionIcon::Afterwards::StayAtHome);
    else
        StartLevelPopup::Play();
}
