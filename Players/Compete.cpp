#include "Players/Compete.h"

#include "Engine/Singletons/MainThreadUtil.h"

// Collects the prize of a finished event. Returns false if the event isn't finished. Otherwise returns true, so that the visit to the event
// is repeated: the server's answer may bring the next event.
static bool ClaimPrize(SimulatedPlayer& player, Competition& event) {
    if (!event.IsFinished())
        return false;

    int64_t id = event.Record()->id;
    auto prize = event.FinishEvent().rewards;
    if (!prize.empty())
        player.Receive("the prize", id, /*number=*/0, prize);  // an event has only one prize, so it needs no number
    return true;
}

bool Compete(SimulatedPlayer& player, Competition& event) {
    if (ClaimPrize(player, event))
        return true;
    if (event.Stage() == CompetitionStage::Offered)
        event.SetShownFirstTime(true);
    return false;
}

bool Compete(SimulatedPlayer& player, MatchedCompetition& event) {
    if (ClaimPrize(player, event))
        return true;
    if (event.Stage() == CompetitionStage::Offered)
        MainThreadUtil::Run(event.Join());
    return false;
}

bool Compete(SimulatedPlayer& player, TeamCompetition& event) {
    if (Compete(player, static_cast<Competition&>(event)))
        return true;
    event.TryJoinIfNeeded();
    return false;
}
