#pragma once

#include "Model/Competitions/Competition.h"

struct BadgeData;

// A competition against a few others, who are looked for when the player asks to join.
class MatchedCompetition : public Competition {
public:
    // `seenKey`: where this device remembers the last one that was looked at.
    MatchedCompetition(const Names& names, std::string_view seenKey) : Competition(names), _seenKey(seenKey) {}

    Event<> SeenUpdated{"event seen"};

    bool Seen() const;
    void OnSeen();
    BadgeData GetBadge() const;  // there is a new one to join

    // Asks the server once, however often it is called before the answer has come, and ends with that.
    Routine Join();
    bool IsJoining() const { return _joining.IsRunning(); }

    bool ShouldSync(LiveEventSyncReason reason) const override;

protected:
    ~MatchedCompetition() = default;

    virtual int64_t SeenId() const = 0;  // tells this one from the next; 0: nothing to be seen
    // After a won level, which also counts when the answer to joining comes only now.
    Routine ScoreWin(int32_t points);
    virtual Routine UpdateLeaderboardPoints(int32_t amountToAdd) = 0;

private:
    std::string_view _seenKey;
    RunningRoutine _joining;
};
