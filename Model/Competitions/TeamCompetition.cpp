#include "Model/Competitions/TeamCompetition.h"

#include "Model/Level/LevelFinishedArgs.h"
#include "Model/LiveEvents/LiveEventSyncer.h"
#include "Model/User/UserModel.h"

void TeamCompetition::Subscribe() {
    Competition::Subscribe();
    UserModel::Instance().GuildChanged.Subscribe(*this, [this] {
        if (HasTeam())
            return TryJoinIfNeeded();
        if (!Record())
            return;
        OnLeaveGuild();
        if (!Record())  // with the next team, what the server knows of the player counts
            LiveEventSyncer::Instance().StartRoutine(LiveEventSyncer::Instance().Sync(LiveEventSyncReason::TimePassed));
    });
}

void TeamCompetition::HoldTeams(std::optional<CompetitionRecord> news) {
    if (!Hold(std::move(news)))
        return;
    if (IndividualPoints() > 0)
        TryJoinIfNeeded();
    LeaderboardUpdated.Raise();
}

void TeamCompetition::TryJoinIfNeeded() {
    if (CanJoin() && !_joining.IsRunning())
        _joining = StartRoutine(JoinEvent());
}

// Levels that were won before the answer came count as soon as it is there.
Routine TeamCompetition::JoinEvent(int32_t) {
    int32_t counted = co_await SendJoin(IndividualPoints());
    if (IsJoined() && IndividualPoints() > counted)
        co_await SendPoints(0, IndividualPoints());
}

void TeamCompetition::OnLevelFinished(const LevelFinishedArgs& args) {
    EarnedPoints = 0;
    if (!args.Won || !HasActiveEvent() || !IsUnlocked() || !HasTeam())
        return;
    int32_t points = PointsOf(args), total = AddPoints(points);
    if (IsJoined())
        StartRoutine(SendPoints(points, total));
    else if (ShownFirstTime())
        StartRoutine([this]() -> Routine {
            co_await Until([this] { return !_joining.IsRunning(); });  // that may fail
            TryJoinIfNeeded();
        });
}
