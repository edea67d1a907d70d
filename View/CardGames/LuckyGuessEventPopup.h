#pragma once

#include "Features/CardGames/LuckyGuessState.h"
#include "View/MiniGames/MiniGamePopup.h"

class RegularCardViewRenderer;

// The game Higher or Lower. The player guesses whether the next card of a row is higher or lower.
class LuckyGuessEventPopup : public MiniGamePopup {
public:
    std::vector<Ref<SceneObject>> slots;  // places of the cards, from the left: out of sight, previous card, open card, next card, deck
    Ref<SceneObject> checkIcon, failIcon;

    static Ref<LuckyGuessEventPopup> Show();

private:
    void OnStart() override;
    MiniGameModel& Game() const override;

    void CreateCards();
    Ref<RegularCardViewRenderer> AddCard(size_t slot);
    Routine MoveCards();

    void OnClickHigher() { Guess(LuckyGuessTake::Higher); }
    void OnClickLower() { Guess(LuckyGuessTake::Lower); }
    void Guess(LuckyGuessTake take);
    Routine PlayRound(LuckyGuessTake take);
    Routine ShowPoint(int points, int needed);
    void OnLeaderboardsClick();

    std::vector<Ref<RegularCardViewRenderer>> _cards;  // one for each slot; some may be empty
    RunningRoutine _guess;
};
