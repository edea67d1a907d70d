#pragma once

#include "View/Competitions/CompetitionLeaderboard.h"

class CardGameModel;

// Who has most points in a card game. There is nothing to collect; without an answer it closes without a word.
class CardGameLeaderboardPopup : public CompetitionLeaderboard {
public:
    static Ref<CardGameLeaderboardPopup> Show(std::string_view path, CardGameModel& game);

private:
    Routine Fetch() override;
    std::shared_ptr<const CompetitionRecord> FindNews() const override;
    bool IsOver() const override { return false; }
    void PinOwnRow() override;

    CardGameModel* _game = nullptr;
};
