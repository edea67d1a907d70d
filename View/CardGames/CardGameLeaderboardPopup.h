#pragma once

#include "View/Competitions/CompetitionLeaderboard.h"

class CardGameModel;

// The leaderboard of a card game. It has no prizes to collect. Closes if the server doesn't answer.
class CardGameLeaderboardPopup : public CompetitionLeaderboard {
public:
    static Ref<CardGameLeaderboardPopup> Show(std::string_view path, CardGameModel& game);

private:
    Routine Fetch() override;
    std::shared_ptr<const CompetitionRecord> FindLatestRecord() const override;
    bool IsOver() const override { return false; }
    void PinOwnRow() override;

    CardGameModel* _game = nullptr;
};
