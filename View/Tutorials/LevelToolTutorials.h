#pragma once

#include "View/Level/LevelPart.h"

enum class RewardType : int32_t;
enum class TutorialStep : int32_t;
struct TutorialInfo;

// Explains the tools of a level: stock, undo, wildcard, extra cards, boosters and bars. Each is explained when
// it would help for the first time, and only one at a time.
class LevelToolTutorials : public LevelPart {
public:
    static void FinishEarlier();  // for a player who starts at a later level: finishes the tutorials of earlier levels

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
    Answer<bool> PointUntilMove(TutorialInfo info);  // shows the hint until the next move; returns false if something else ended it
    Routine CallOut(TutorialStep step, Ref<SceneObject> target, std::string term);

    Routine Begin();
    bool IsAiming() const;  // the player is choosing a card for a booster or a power-up
    bool IsStuck() const;  // there are cards on the table, but none fits the waste
    bool IsStreakNearlyFull() const;
    bool IsWildcardDue() const;
    bool IsUndoDue() const;
    Card* FindCardFor(RewardType booster) const;

    Ref<LevelViewController> _levelViewController;
    bool _hasMissed = false;  // the player drew from the stock although a card of the table fitted
    int _moves = 0;
};
