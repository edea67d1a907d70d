#pragma once

#include "GameMechanics/Data/CardRankInfo.h"
#include "GameMechanics/TableElements/CountingElement.h"

class CardWithRank;
class MagicArea;

// The open cards of a mat get new ranks.
class MagicAreaAction final : public CountingAction {
public:
    explicit MagicAreaAction(MagicArea& area);

    struct ChangedRank {
        CardWithRank* card;
        FullCardRankInfo before;
    };

    ::MagicArea& MagicArea;
    List<ChangedRank, 1> PreviousRanks;

    bool ShouldAcquireUndoMutex() const override { return true; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    int Act(SolitaireEngine& engine) override;
    void TakeBackAct(SolitaireEngine& engine, BaseUndoAction& undo) override;

private:
    int _indexBefore = 0;
};

class MagicAreaUndoAction final : public CountingUndoAction<MagicAreaAction> {
public:
    using CountingUndoAction::CountingUndoAction;
};
