#include "GameMechanics/Bots/WinnableCheck.h"

#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/StockAction.h"
#include "Utility/Log.h"

#include <algorithm>

namespace {
constexpr int Deals = 20;
// The first two limits count moves in a row that haven't removed any element from the table. MostMoves counts all moves.
constexpr int MovesUntilWildcards = 60, MovesUntilGivingUp = 200, MostMoves = 3000;
constexpr int WaysNamed = 3;

struct Context final : LevelContext {
    std::string errors;
    void ReportError(std::string_view text) override { errors += Compose(text, "\n"); }
};

class Game {
public:
    Game(const LevelSettingsInput& level, int64_t seed)
        : _random(static_cast<uint64_t>(seed)),
          _engine(_context, FreeRandom(static_cast<uint64_t>(seed))),
          _executor(_engine) {
        _config.LevelSettings = level;
        _config.Seed = seed;
        _engine.Initialize(_config);
        Draw();
    }

    std::string Play() {
        size_t least = SIZE_MAX;
        for (int moves = 0, idle = 0; moves < MostMoves && idle < MovesUntilGivingUp; ++moves, ++idle) {
            if (!_context.errors.empty())
                throw std::runtime_error(_context.errors);
            if (_engine.GetEndResult().LevelCurrentState == LevelCurrentState::Won)
                return {};
            if (size_t left = CountElements(); left < least) {
                least = left;
                idle = 0;
            }
            Move(idle);
        }
        return DescribeRest();
    }

private:
    size_t CountElements() const {
        auto& elements = _engine.TableController.AllTableElements();
        return static_cast<size_t>(std::count_if(elements.begin(), elements.end(), [](auto* element) { return element->InTable(); }));
    }

    // Sometimes draws although a card fits, because that card may be needed later.
    void Move(int idle) {
        CardActions actions;
        BestMove::GetAvailableActions(_engine, actions);
        if (!actions.empty() && _random.Range(0, 10) > 0)
            return _executor.ExecuteUserAction(*_engine.CreateActionOfTap(_random.Pick(actions)->BaseCard));
        auto* top = _engine.WastePileController.GetTopItem();
        bool hasWildcard = top && top->CardType() == CardType::Wildcard;
        if (idle > MovesUntilWildcards && !hasWildcard && _random.Range(0, 3) == 0)
            return _executor.ExecuteUserAction(_engine.Make<BuyWildcardAction>(WildcardBuyType::Buy, 0));
        Draw();
    }

    void Draw() {
        if (_engine.StockController.IsStockEmpty())
            _engine.StockController.BuyCards(true);
        _executor.ExecuteUserAction(_engine.Make<StockAction>(false));
    }

    // Names the open elements, because these keep all others from being played. Starts with the last elements of the level, because
    // the first ones of a tall table are out of sight.
    std::string DescribeRest() const {
        std::string text;
        int others = 0;
        auto& elements = _engine.TableController.AllTableElements();
        for (size_t i = elements.size(); i-- > 0;)
            if (auto& element = *elements[i]; element.IsInPlay() && element.IsOpen() && !element.IgnoreForWinCondition()) {
                if (++others <= WaysNamed)
                    text += Compose(text.empty() ? "" : ", ", Name(element));
            }
        return others > WaysNamed ? Compose(text, " and ", others - WaysNamed, " more") : text;
    }

    static std::string Name(const TableElement& element) {
        auto* card = element.AsCard();
        if (!card)
            return Compose(NameOf(element.Type()), ' ', element.Id);
        auto text = Compose("card ", card->Id);
        if (card->CardType() != CardType::Regular)
            text += Compose(" (", NameOf(card->CardType()), ")");
        const char* between = " under ";
        for (auto* effect : card->GetEffects())
            if (effect->IsBlockingCardAction())
                text += Compose(std::exchange(between, " and "), NameOf(effect->EffectType()));
        return text;
    }

    Context _context;
    LevelConfig _config;
    FreeRandom _random;
    SolitaireEngine _engine;
    LogicExecutor _executor;
};
}  // namespace

std::string WinnableCheck::DescribeLeftovers(const LevelSettingsInput& level, int64_t seed) { return Game(level, seed).Play(); }

std::string WinnableCheck::FindFault(const LevelSettingsInput& level) {
    std::string rest;
    for (int64_t seed = 1; seed <= Deals; ++seed)
        if (rest = DescribeLeftovers(level, seed); rest.empty())
            return {};
    return "nobody can win this: in the end there is still " + rest;
}
