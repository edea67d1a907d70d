#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

#include <algorithm>

namespace {
constexpr int MostPositions = 300;  // limits the search, because players don't think further ahead, either

struct Run {
    int cards = 0, freed = 0;
    auto operator<=>(const Run&) const = default;
};

class Plan {
public:
    explicit Plan(SolitaireEngine& engine) : _engine(engine), _executor(engine) {
        for (auto* card : engine.TableController.GetTableCards())
            if (card->IsOpen())
                _seen.push_back(card->Id);
    }

    // Returns the best run (a row of cards played without drawing) that begins with this card.
    Run TryCard(int32_t id) {
        size_t moves = _engine.UndoLogicController.Count();
        int stockCards = _engine.StockController.CardCount();
        auto mark = _engine.GetMark();
        _executor.ExecuteUserAction(*_engine.CreateActionOfTap(*_engine.TableController.FindCard(id)));
        if (_engine.UndoLogicController.Count() == moves)
            return {};  // the card couldn't be played after all
        ++_positions;

        Run best{0, CountFreed()};
        // The player can't know a newly drawn card, so the run ends there.
        bool isCardDrawn = _engine.StockController.CardCount() < stockCards;
        if (!isCardDrawn)
            for (int32_t next : FindNext())
                if (_positions < MostPositions)
                    best = std::max(best, TryCard(next));
        ++best.cards;

        _executor.ExecuteUserAction(*_engine.UndoLogicController.RemoveLastAction());
        _engine.GiveBack(mark);
        return best;
    }

private:
    List<int32_t, 16> FindNext() {
        CardActions actions;
        BestMove::GetAvailableActions(_engine, actions);
        List<int32_t, 16> cards;
        for (auto* action : actions)
            if (_seen.Contains(action->BaseCard.Id))
                cards.push_back(action->BaseCard.Id);
        return cards;
    }

    int CountFreed() const {
        int freed = 0;
        for (auto* element : _engine.TableController.AllTableElements())
            freed += element->IsInPlay() && element->IsOpen() && !_seen.Contains(element->Id);
        return freed;
    }

    SolitaireEngine& _engine;
    LogicExecutor _executor;
    List<int32_t, 16> _seen;
    int _positions = 0;
};
}  // namespace

BestMove BestMove::GetPlannedCardAction(SolitaireEngine& engine, const CardActions& actions) {
    if (actions.size() < 2)
        return {actions.empty() ? nullptr : actions.front(), actions};
    Plan plan(engine);
    BestMove best{nullptr, actions};
    Run longest{-1, 0};
    for (auto* action : actions)
        if (auto run = plan.TryCard(action->BaseCard.Id); longest < run) {
            longest = run;
            best.action = action;
        }
    return best;
}
