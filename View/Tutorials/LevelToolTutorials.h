#pragma once

#include "View/Level/LevelPart.h"

enum class RewardType : int32_t;
enum class TutorialStep : int32_t;
struct TutorialInfo;

// Explains the tools of a level: stock, undo, wildcard, extra cards, boosters and bars. Each is explained when
// it would help for the first time, and only one at a time.
class LevelToolTutorials : public LevelPart {
public:
    static void FinishEarlierTutorials();  // for a player who starts at a later level: finishes the tutorials of earlier levels

    void Initialize(LevelViewController& level) override;
    void OnMissingCards(const List<int32_t>& cardIds) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnLevelSettled() override;
    bool CanExplainNow() const;  // true if something can be explained now

private:
    Routine ExplainDeck();
    Routine ExplainUndo();
    Routine ExplainWildcard();
    Routine ExplainExtraCards();
    Routine ExplainStreak();
    Routine ExplainBars();
    Routine ExplainBoosters();
    Routine ExplainBooster(TutorialStep step, RewardType booster);
    Answer<bool> ShowHintUntilMove(TutorialInfo info);
    Routine ExplainObject(TutorialStep step, Ref<SceneObject> target, std::string term);

    Routine WaitForStart();
    bool IsChoosingTarget() const;  // the player is choosing a card for a booster or a power-up
    bool IsStuck() const;  // there are cards on the table, but none fits the waste
    bool IsStreakNearlyFull() const;
    bool IsWildcardDue() const;
    bool IsUndoDue() const;
    Card* FindCardFor(RewardType booster) const;

    Ref<LevelViewController> _levelViewController;
    bool _hasMissedCard = false;  // the player drew from the stock although a card of the table fitted
    int _moves = 0;
};
