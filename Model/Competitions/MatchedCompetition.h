#pragma once

#include "Model/Competitions/Competition.h"

struct BadgeData;

// A competition against a few opponents. The server looks for opponents when the player asks to join.
class MatchedCompetition : public Competition {
public:
    // `seenKey`: the preference that stores the last competition the player has looked at.
    MatchedCompetition(const Names& names, std::string_view seenKey) : Competition(names), _seenKey(seenKey) {}

    Event<> SeenUpdated{"event seen"};

    bool Seen() const;
    void OnSeen();
    BadgeData GetBadge() const;  // shows a mark if the player can join a competition and hasn't looked at it yet

    // Joins the competition, and ends when the server has answered. Another call before that waits for the same answer.
    Routine Join();
    bool IsJoining() const { return _joining.IsRunning(); }

    bool ShouldSync(LiveEventSyncReason reason) const override;

protected:
    ~MatchedCompetition() = default;

    virtual int64_t SeenId() const = 0;  // different for each competition; 0 if there is nothing to look at
    // Adds the points of a won level. If a request to join is still running, waits for its answer first, so that the level counts.
    Routine AddPointsForWin(int32_t points);
    virtual Routine UpdateLeaderboardPoints(int32_t amountToAdd) = 0;

private:
    std::string_view _seenKey;
    RunningRoutine _joining;
};
