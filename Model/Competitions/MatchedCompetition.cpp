#include "Model/Competitions/MatchedCompetition.h"

#include "Model/Badges/NotificationBadge.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Log.h"

bool MatchedCompetition::Seen() const {
    return !HasActiveEvent() || SeenId() == 0 || Preferences::GetString(_seenKey) == std::to_string(SeenId());
}

void MatchedCompetition::OnSeen() {
    if (Record())
        Preferences::SetString(_seenKey, std::to_string(SeenId()));
    SeenUpdated.Raise();
}

BadgeData MatchedCompetition::GetBadge() const { return BadgeData::MarkIf(Stage() == CompetitionStage::Offered && !Seen()); }

Routine MatchedCompetition::Join() {
    if (IsJoined())
        co_return;
    SetShownFirstTime(true);  // no invitation is needed after joining
    if (!_joining.IsRunning())
        _joining = StartRoutine(JoinEvent(0));
    co_await Until([this] { return !_joining.IsRunning(); });
}

Routine MatchedCompetition::AddPointsForWin(int32_t points) {
    if (IsJoining())
        co_await Join();
    if (IsJoined())
        co_await UpdateLeaderboardPoints(points);
}

bool MatchedCompetition::ShouldSync(LiveEventSyncReason reason) const {
    return reason == LiveEventSyncReason::ReturnFromTheBackground || CanReceiveNextCompetition();
}
