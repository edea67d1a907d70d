#include "View/Competitions/CompetitionInvitation.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Account/ChangeUsernamePopup.h"
#include "View/Common/SolitaireUIExtensions.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

COMPONENT(CompetitionInvitation, Popup, timerLabel, lblPlay, imgLock, btnPlayImg, description, joinTerm, joinedTerm, unlockTerm,
          OnPlayButtonClicked)

// Explains the competition. If the player hasn't won enough levels yet, shows a lock and the level that opens the competition.
void CompetitionInvitation::OnStart() {
    bool isLocked = !_event->IsUnlocked();
    imgLock->SetActive(isLocked);
    SolitaireUIExtensions::SetMainButtonState(*btnPlayImg, *lblPlay, !isLocked);
    if (isLocked) {
        int level = _event->UnlockLevel() + 1;  // UnlockLevel() has to be won, so the player must reach the one after it
        lblPlay->SetText(StringExtensions::SwapPlaceholders(Words::Translate(unlockTerm), {std::to_string(level)}));
    }
    if (description)
        description->SetTerm(_event->IsJoined() ? joinedTerm : joinTerm);

    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &CompetitionInvitation::OnSecondPassed);
    OnSecondPassed();
}

void CompetitionInvitation::OnSecondPassed() { timerLabel->SetText(GetEventTimeLabel(_event->EndTimestamp())); }

void CompetitionInvitation::OnPlayButtonClicked() {
    _from = From::Home;  // so that closing doesn't open the ranking
    Close();
    Play();
}

void CompetitionInvitation::Play() {
    bool asksForName = _event->IsUnlocked() && ChangeUsernamePopup::TriggerForceEditNameTutorialIfNeeded();
    if (!asksForName)
        StartLevelPopup::Play();
}

// Returns to the ranking if the player has opened the explanation there.
void CompetitionInvitation::OnClose() {
    if (_from == From::Leaderboard && !PopupManager::Instance().IsRemovingAll())
        OpenLeaderboard();
}
