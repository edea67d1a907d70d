#pragma once

#include "View/Level/LevelPart.h"

enum class RewardType : int32_t;
enum class TutorialStep : int32_t;
struct TutorialInfo;

// Deck, undo, wildcard, boosters, bars: each is explained the first time that it helps, and only one at a time.
class LevelToolTutorials : public LevelPart {
public:
    static void FinishEarlier();  // for somebody who has been put further on: whatever earlier levels have shown

    void Initialize(LevelViewController& level) override;
    void OnMissingCards(const List<int32_t>& cardIds) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnLevelSettled() override;
    bool IsAtRest() const;  // something can be explained now

private:
    Routine ShowDeck();
    Routine ShowUndo();
    Routine ShowWildcard();
    Routine ShowExtraCards();
    Routine ShowStreak();
    Routine ShowBars();
    Routine ShowBoosters();
    Routine ShowBooster(TutorialStep step, RewardType booster);
    Answer<bool> PointUntilMove(TutorialInfo info);  // false: something else came first
    Routine CallOut(TutorialStep step, Ref<SceneObject> target, std::string term);

    Routine Begin();
    bool IsAiming() const;             // a booster or a power-up
    bool IsStuck() const;              // something is left on the table, and none of it fits
    bool IsStreakNearlyFull() const;
    bool IsWildcardDue() const;
    bool IsUndoDue() const;
    Card* FindCardFor(RewardType booster) const;

    Ref<LevelViewController> _levelViewController;
    bool _hasMissed = false;  // the last card was drawn although another one fitted
    int _moves = 0;
};
