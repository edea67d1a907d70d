#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

#include <algorithm>

namespace {
constexpr int MaxPositions = 300;  // limits the search, because players don't think further ahead, either

// A row of cards played without drawing.
struct Run {
    int cards = 0;
    int uncoveredElements = 0;
    auto operator<=>(const Run&) const = default;  // the number of cards counts first
};

class Plan {
public:
    explicit Plan(SolitaireEngine& engine) : _engine(engine), _executor(engine) {
        for (auto* card : engine.TableController.GetTableCards())
            if (card->IsOpen())
                _openAtStart.push_back(card->Id);
    }

    // Returns the best run that begins with this card. Plays the card, tries every card that can follow, and undoes the move.
    Run TryCard(int32_t id) {
        size_t movesBefore = _engine.UndoLogicController.Count();
        int stockCardsBefore = _engine.StockController.CardCount();
        auto mark = _engine.GetMark();
        _executor.ExecuteUserAction(*_engine.CreateActionOfTap(*_engine.TableController.FindCard(id)));
        bool wasPlayed = _engine.UndoLogicController.Count() != movesBefore;
        if (!wasPlayed)
            return {};
        ++_positions;

        Run best{0, CountUncoveredElements()};
        // The player can't know a newly drawn card, so the run ends there.
        bool isCardDrawn = _engine.StockController.CardCount() < stockCardsBefore;
        if (!isCardDrawn) {
            for (int32_t next : FindNextCards())
                if (_positions < MaxPositions)
                    best = std::max(best, TryCard(next));
        }
        ++best.cards;

        _executor.ExecuteUserAction(*_engine.UndoLogicController.RemoveLastAction());
        _engine.RestoreMark(mark);  // restores the random generators, too, which the undo doesn't
        return best;
    }

private:
    // Returns the cards that can be played now and were open before the first tried move. The player can't plan with the others, because
    // they were face down then.
    List<int32_t, 16> FindNextCards() {
        CardActions actions;
        BestMove::GetAvailableActions(_engine, actions);

        List<int32_t, 16> cards;
        for (auto* action : actions)
            if (_openAtStart.Contains(action->BaseCard.Id))
                cards.push_back(action->BaseCard.Id);
        return cards;
    }

    int CountUncoveredElements() const {
        auto isUncovered = [&](auto* element) { return element->IsInPlay() && element->IsOpen() && !_openAtStart.Contains(element->Id); };
        auto& elements = _engine.TableController.AllTableElements();
        return static_cast<int>(std::count_if(elements.begin(), elements.end(), isUncovered));
    }

    SolitaireEngine& _engine;
    LogicExecutor _executor;
    List<int32_t, 16> _openAtStart;
    int _positions = 0;
};
}  // namespace

// Tries each card with real moves, which are undone again, and chooses the one with which the longest row of cards begins.
BestMove BestMove::GetPlannedCardAction(SolitaireEngine& engine, const CardActions& actions) {
    if (actions.empty())
        return {nullptr, actions};
    if (actions.size() == 1)
        return {actions.front(), actions};

    Plan plan(engine);
    BestMove best{nullptr, actions};
    Run bestRun{-1, 0};
    for (auto* action : actions) {
        auto run = plan.TryCard(action->BaseCard.Id);
        if (run > bestRun) {
            bestRun = run;
            best.action = action;
        }
    }
    return best;
}
