#include "View/Competitions/MatchmakingPopup.h"

#include "View/Common/Toast.h"

void MatchmakingPopup::OnStart() {
    Event().OnSeen();
    StartRoutine(Search());
}

bool MatchmakingPopup::HasFoundOpponents() const { return Event().IsJoined() && Event().Record()->users.size() > 1; }

// Plays an animation until the server has found opponents, and shows them. If that takes too long, waits for the end of the animation and
// closes. The search itself runs elsewhere and may still succeed.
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
