#include "View/Competitions/MatchmakingPopup.h"

#include "View/Common/Toast.h"

void MatchmakingPopup::OnStart() {
    Event().OnSeen();
    StartRoutine(Search());
}

bool MatchmakingPopup::HasFoundOpponents() const { return Event().IsJoined() && Event().Record()->users.size() > 1; }

Routine MatchmakingPopup::Search() {
    constexpr int MaxSeconds = 4;
    co_await Seconds(0.5);
    auto searchAnimation = StartRoutine(ShowSearch());
    for (int second = 0; second < MaxSeconds; ++second) {
        co_await Seconds(1);
        if (HasFoundOpponents())
            break;
    }

    if (HasFoundOpponents())
        co_await ShowOpponents();
    else
        co_await Until([searchAnimation] { return !searchAnimation.IsRunning(); });
    if (!Event().IsJoined())
        Toast::ShowNoAnswer();
    Close();
}
