#include "LevelFiles.h"

#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/LevelDigest.h"
#include "GameMechanics/Mechanics/Boosters/Booster.h"
#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "GameMechanics/UserActions/StockAction.h"

#include <gtest/gtest.h>

// These tests don't mention any mechanic. They play all levels: those of the journey, and the small ones that show one mechanic each.
namespace {
// A tap on a card, with or without a booster. Card 0 means a draw.
struct Choice {
    int32_t card = 0;
    RewardType booster = RewardType::None;
};

// A game in which moves are made and undone.
class Game {
public:
    Game(const LevelSettingsInput& level, int seed) : _engine(_context, FreeRandom(static_cast<uint64_t>(seed))), _executor(_engine) {
        _config.LevelSettings = level;
        _config.Seed = seed;
        // Use short streaks that bring every kind of reward.
        auto& streaks = _config.LevelStreakSettings;
        for (auto type : {StreakRewardType::Coins, StreakRewardType::Random, StreakRewardType::ExtraCard, StreakRewardType::Propeller,
                          StreakRewardType::Wildcard, StreakRewardType::DoubleJoker})
            streaks.Streaks.push_back({2, {type, 1}});
        streaks.NextStreakEnabled = true;
        // Draws in a row bring the same rewards, in reverse order.
        streaks.NextCardStreaks = {streaks.Streaks.rbegin(), streaks.Streaks.rend()};
        for (auto type : {CardType::Wildcard, CardType::DoubleJoker, CardType::Regular})
            streaks.StreakRandomCards.push_back(CardSettingsInfo::CreateDefaultSettings(type));
        for (auto type : {RewardType::BalloonPowerUp, RewardType::MagnetPowerUp, RewardType::ZeppelinPowerUp})
            _config.LevelWallet.PowerUps.push_back({type, /*ReturnIfUnused=*/false, /*IsIntroduction=*/false, /*IsUnlimited=*/false});
        _engine.Initialize(_config);
        Draw();
    }

    std::string State() { return DescribeLevel(_engine); }

    // Returns a random move, or nullopt to end the game. With an empty stock, it sometimes ends although cards can still be played.
    std::optional<Choice> Choose(FreeRandom& random, bool hasBoosters = false) {
        if (_engine.GetEndResult().LevelCurrentState != LevelCurrentState::Continue)
            return std::nullopt;

        auto cards = _engine.TableController.GetTableCards();
        if (hasBoosters && random.Range(0, 10) == 0 && !cards.empty()) {
            auto boosters = Booster::All();
            return Choice{random.Pick(cards)->Id, random.Pick(boosters).Type};
        }

        auto mark = _engine.GetMark();
        CardActions playableCards;
        BestMove::GetAvailableActions(_engine, playableCards);
        std::optional<Choice> choice;
        if (!playableCards.empty() && random.Range(0, 5) > 0)
            choice = Choice{random.Pick(playableCards)->BaseCard.Id};
        else if (!_engine.StockController.IsStockEmpty())
            choice = Choice{};
        _engine.RestoreMark(mark);  // frees the actions that GetAvailableActions() has created
        return choice;
    }
    void Play(Choice choice) {
        if (!choice.card) {
            Draw();
            return;
        }

        auto& card = *_engine.TableController.FindCard(choice.card);
        bool isBooster = choice.booster != RewardType::None;
        _executor.ExecuteUserAction(isBooster ? Booster::Get(choice.booster).CreateAction(_engine, card)
                                              : *_engine.CreateActionOfTap(card));
    }
    void UndoAll() {
        while (_engine.UndoLogicController.HasActions())
            _executor.ExecuteUserAction(*_engine.UndoLogicController.RemoveLastAction());
    }

    SolitaireEngine& Engine() { return _engine; }

private:
    void Draw() { _executor.ExecuteUserAction(_engine.Make<StockAction>(false)); }

    LevelContext _context;
    LevelConfig _config;
    SolitaireEngine _engine;
    LogicExecutor _executor;
};

struct EveryLevel : testing::TestWithParam<std::string> {
    LevelSettings level = LevelSettings::Read(LevelFiles::Read(GetParam()));
};
INSTANTIATE_TEST_SUITE_P(Levels, EveryLevel, testing::ValuesIn(LevelFiles::All()), [](auto& level) { return level.param; });
}  // namespace

// Finds a missing undo, and also state that Describe() leaves out.
TEST_P(EveryLevel, UndoRestoresStartAndReplayMatches) {
    EXPECT_EQ(level.FindFault(), "");
    for (int seed = 1; seed <= 10; ++seed) {
        Game game(level.Input, seed);
        auto start = game.State();
        auto mark = game.Engine().GetMark();
        auto chance = game.Engine().Free;
        FreeRandom random(static_cast<uint64_t>(seed));
        std::vector<std::pair<Choice, std::string>> moves;
        while (moves.size() < 60) {
            auto choice = game.Choose(random, seed % 2 == 0);
            if (!choice)
                break;
            game.Play(*choice);
            moves.emplace_back(*choice, game.State());
        }
        game.UndoAll();
        ASSERT_EQ(game.State(), start) << "seed " << seed << ": an undo is missing";
        game.Engine().RestoreMark(mark);
        game.Engine().Free = chance;
        for (auto& [choice, state] : moves) {
            game.Play(choice);
            ASSERT_EQ(game.State(), state) << "seed " << seed << ": state that Describe() leaves out wasn't undone";
        }
    }
}

// Planning a move makes real moves and undoes them.
TEST_P(EveryLevel, IsUnchangedAfterPlanningMove) {
    for (int seed = 1; seed <= 5; ++seed) {
        Game game(level.Input, seed);
        FreeRandom random(static_cast<uint64_t>(seed));
        for (int move = 0; move < 60; ++move) {
            auto before = game.State();
            CardActions actions;
            BestMove::GetAvailableActions(game.Engine(), actions);
            auto planned = BestMove::GetPlannedCardAction(game.Engine(), actions);
            ASSERT_EQ(game.State(), before) << "seed " << seed << ", move " << move;
            auto choice = game.Choose(random);
            if (!choice)
                break;
            game.Play(planned.action ? Choice{planned.action->BaseCard.Id} : *choice);
        }
    }
}
