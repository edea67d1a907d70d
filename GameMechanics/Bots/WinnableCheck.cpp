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
#include <vector>

namespace {
constexpr int Deals = 20;
// The first two limits count moves in a row that haven't removed any element from the table. MaxMoves counts all moves.
constexpr int MovesUntilWildcards = 60, MovesUntilGivingUp = 200, MaxMoves = 3000;
constexpr size_t MaxNamedElements = 3;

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
        DrawFromStock();
    }

    // Returns a text that names what was left on the table; empty if the level was won.
    std::string Play() {
        size_t fewestElements = SIZE_MAX;
        int movesWithoutProgress = 0;
        for (int moves = 0; moves < MaxMoves && movesWithoutProgress < MovesUntilGivingUp; ++moves) {
            if (!_context.errors.empty())
                throw std::runtime_error(_context.errors);
            if (_engine.GetEndResult().LevelCurrentState == LevelCurrentState::Won)
                return {};

            size_t elements = CountElements();
            if (elements < fewestElements) {
                fewestElements = elements;
                movesWithoutProgress = 0;
            }
            PlayRandomMove(movesWithoutProgress);
            ++movesWithoutProgress;
        }
        return DescribeRemainingElements();
    }

private:
    size_t CountElements() const {
        auto& elements = _engine.TableController.AllTableElements();
        return static_cast<size_t>(std::count_if(elements.begin(), elements.end(), [](auto* element) { return element->InTable(); }));
    }

    // Plays a random card that fits. Sometimes draws instead, because a card that fits may be needed later.
    void PlayRandomMove(int movesWithoutProgress) {
        CardActions playableCards;
        BestMove::GetAvailableActions(_engine, playableCards);
        if (!playableCards.empty() && _random.Range(0, 10) > 0) {  // nine times out of ten
            auto& card = _random.Pick(playableCards)->BaseCard;
            _executor.ExecuteUserAction(*_engine.CreateActionOfTap(card));
            return;
        }

        auto* wasteCard = _engine.WastePileController.GetTopItem();
        bool hasWildcard = wasteCard && wasteCard->CardType() == CardType::Wildcard;
        bool needsWildcard = movesWithoutProgress > MovesUntilWildcards && !hasWildcard;
        if (needsWildcard && _random.Range(0, 3) == 0) {  // one time out of three
            _executor.ExecuteUserAction(_engine.Make<BuyWildcardAction>(WildcardBuyType::Buy, /*price=*/0));
            return;
        }

        DrawFromStock();
    }

    void DrawFromStock() {
        if (_engine.StockController.IsStockEmpty())
            _engine.StockController.BuyCards(/*paid=*/true);
        _executor.ExecuteUserAction(_engine.Make<StockAction>(/*isAutoCreated=*/false));
    }

    // Names the open elements, because these keep all others from being played. Starts with the last elements of the level, because
    // the first ones of a tall table are out of sight.
    std::string DescribeRemainingElements() const {
        std::vector<TableElement*> openElements;
        for (auto* element : _engine.TableController.AllTableElements())
            if (element->IsInPlay() && element->IsOpen() && !element->IgnoreForWinCondition())
                openElements.push_back(element);
        std::reverse(openElements.begin(), openElements.end());

        std::string text;
        size_t namedElements = std::min(openElements.size(), MaxNamedElements);
        for (size_t i = 0; i < namedElements; ++i) {
            if (i > 0)
                text += ", ";
            text += DescribeElement(*openElements[i]);
        }

        size_t otherElements = openElements.size() - namedElements;
        if (otherElements > 0)
            text += Compose(" and ", otherElements, " more");
        return text;
    }

    // Names the element for the designer of the level, with what keeps the player from playing it: "card 12 (Joker) under Box".
    static std::string DescribeElement(const TableElement& element) {
        auto* card = element.AsCard();
        if (!card)
            return Compose(NameOf(element.Type()), ' ', element.Id);

        auto text = Compose("card ", card->Id);
        if (card->CardType() != CardType::Regular)
            text += Compose(" (", NameOf(card->CardType()), ")");

        const char* separator = " under ";
        for (auto* effect : card->GetEffects()) {
            if (!effect->IsBlockingCardAction())
                continue;
            text += Compose(separator, NameOf(effect->EffectType()));
            separator = " and ";
        }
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

// Plays up to 20 deals with random moves. One win is enough: then the level can be won.
std::string WinnableCheck::FindFault(const LevelSettingsInput& level) {
    std::string leftovers;
    for (int64_t seed = 1; seed <= Deals; ++seed) {
        leftovers = DescribeLeftovers(level, seed);
        if (leftovers.empty())
            return {};
    }
    return "nobody can win this: in the end there is still " + leftovers;
}
