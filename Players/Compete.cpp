#include "Players/Compete.h"

#include "Engine/Singletons/MainThreadUtil.h"

// Collects the prize of a finished event. Returns false if the event isn't finished. Otherwise returns true, so that the visit goes on:
// the server's answer may bring the next event.
static bool TakePrize(Guest& guest, Competition& event) {
    if (!event.IsFinished())
        return false;
    int64_t id = event.Record()->id;
    if (auto prize = event.FinishEvent().rewards; !prize.empty())
        guest.Receive("the prize", id, 0, prize);
    return true;
}

bool Compete(Guest& guest, Competition& event) {
    if (TakePrize(guest, event))
        return true;
    if (event.Stage() == CompetitionStage::Offered)
        event.SetShownFirstTime(true);
    return false;
}

bool Compete(Guest& guest, MatchedCompetition& event) {
    if (TakePrize(guest, event))
        return true;
    if (event.Stage() == CompetitionStage::Offered)
        MainThreadUtil::Run(event.Join());
    return false;
}

bool Compete(Guest& guest, TeamCompetition& event) {
    if (Compete(guest, static_cast<Competition&>(event)))
        return true;
    event.TryJoinIfNeeded();
    return false;
}
