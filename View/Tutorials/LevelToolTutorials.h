#pragma once

#include "View/Level/LevelPart.h"

enum class RewardType : int32_t;
enum class TutorialStep : int32_t;
struct TutorialInfo;

// Explains the tools of a level: stock, undo, wildcard, extra cards, boosters and bars. Each is explained when
// it would help for the first time, and only one at a time.
class LevelToolTutorials : public LevelPart {
public:
    static void FinishEarlier();  // finishes what earlier levels explain, for a player who was put further on

    void Initialize(LevelViewController& level) override;
    void OnMissingCards(const List<int32_t>& cardIds) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnLevelSettled() override;
    bool IsAtRest() const;  // true if something can be explained now

private:
    Routine ShowDeck();
    Routine ShowUndo();
    Routine ShowWildcard();
    Routine ShowExtraCards();
    Routine ShowStreak();
    Routine ShowBars();
    Routine ShowBoosters();
    Routine ShowBooster(TutorialStep step, RewardType booster);
    Answer<bool> PointUntilMove(TutorialInfo info);  // returns false if something else came before a move
    Routine CallOut(TutorialStep step, Ref<SceneObject> target, std::string term);

    Routine Begin();
    bool IsAiming() const;             // the player is choosing a card for a booster or a power-up
    bool IsStuck() const;              // something is left on the table, and none of it fits
    bool IsStreakNearlyFull() const;
    bool IsWildcardDue() const;
    bool IsUndoDue() const;
    Card* FindCardFor(RewardType booster) const;

    Ref<LevelViewController> _levelViewController;
    bool _hasMissed = false;  // the player drew from the stock although a card of the table fitted
    int _moves = 0;
};
