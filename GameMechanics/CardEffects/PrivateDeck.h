#pragma once

#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UndoLog.h"

// A shuffled deck for a card effect that changes the rank of its card again and again. AssignNextRank() gives the card the next rank of the
// deck, and after the last one starts again with the first.
class PrivateDeck {
public:
    void Shuffle(CardRandomnessProvider& random) {
        SuitHelper::AppendFullDeck(_ranks);
        random.Shuffle(_ranks);
    }
    void AssignNextRank(BaseUserAction& move, CardWithRank& card) {
        _undoLog.SaveOldValue(move, card.RankInfo);
        card.SetRank(_ranks[_next]);
        _next = (_next + 1) % _ranks.size();
    }
    void Restore(BaseUndoAction& undo, CardWithRank& card) {
        auto previousRank = _undoLog.Restore(undo);
        if (!previousRank)
            return;
        card.SetRank(*previousRank);
        _next = (_next + _ranks.size() - 1) % _ranks.size();
    }
    size_t Next() const { return _next; }

private:
    std::vector<CardRankInfo> _ranks;
    size_t _next = 0;
    UndoLog<CardRankInfo> _undoLog;
};
