#include "View/Competitions/MatchmakingPopup.h"

#include "View/Common/Toast.h"

void MatchmakingPopup::OnStart() {
    Event().OnSeen();
    StartRoutine(Search());
}

bool MatchmakingPopup::HasFoundOthers() const { return Event().IsJoined() && Event().Record()->users.size() > 1; }

Routine MatchmakingPopup::Search() {
    constexpr int Looks = 4;
    co_await Seconds(0.5);
    auto search = StartRoutine(ShowSearch());
    for (int look = 0; look < Looks && (look == 0 || !HasFoundOthers()); ++look)
        co_await Seconds(1);
    if (HasFoundOthers())
        co_await ShowOthers();
    else
        co_await Until([search] { return !search.IsRunning(); });
    if (!Event().IsJoined())
        Toast::ShowNoAnswer();
    Close();
}
