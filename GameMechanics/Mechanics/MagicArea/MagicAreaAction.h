#pragma once

#include "GameMechanics/Data/CardRankInfo.h"
#include "GameMechanics/UserActions/StepAction.h"

class CardWithRank;
class MagicArea;

// Gives new ranks to the open cards of a MagicArea.
class MagicAreaAction final : public StepAction {
public:
    explicit MagicAreaAction(::MagicArea& area);

    struct ChangedRank {
        CardWithRank* card;
        FullCardRankInfo before;
    };

    ::MagicArea& MagicArea;
    List<ChangedRank, 1> PreviousRanks;
    int IndexBefore = 0;

    bool ShouldAcquireUndoMutex() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void Step(SolitaireEngine& engine) override;
};

class MagicAreaUndoAction final : public BaseUndoAction {
public:
    explicit MagicAreaUndoAction(MagicAreaAction& step) : Step(step) {}

    MagicAreaAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
