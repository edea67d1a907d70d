#include "TestLevel.h"

#include "GameMechanics/Bots/BotExecutor.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <sstream>

// Numbers that change with any change of the rules. One that is meant is written down anew by
//     WRITE_COUNTS=1 build/check/GameMechanicsTests --gtest_filter='Rules.*'
namespace {
constexpr const char* File = "tests/GameMechanics/counts.txt";

LevelSettingsInput Level(int number) { return LevelSettings::Read(Resources::Read(Compose("Settings/Levels/Level", number))).Input; }

// How many ways there are to make so many moves.
int64_t CountWays(SolitaireEngine& engine, LogicExecutor& executor, int moves) {
    if (moves == 0)
        return 1;
    int64_t ways = 0;
    auto follow = [&](BaseUserAction& action, const SolitaireEngine::Mark& mark) {
        executor.ExecuteUserAction(action);
        ways += CountWays(engine, executor, moves - 1);
        executor.ExecuteUserAction(*engine.UndoLogicController.RemoveLastAction());
        engine.GiveBack(mark);
    };
    CardActions actions;
    BestMove::GetAvailableActions(engine, actions);
    List<int32_t> cards;
    for (auto* action : actions)
        cards.push_back(action->BaseCard.Id);
    for (int32_t card : cards) {
        auto mark = engine.GetMark();
        follow(*engine.TableController.FindCard(card)->CreateAction(), mark);
    }
    if (!engine.StockController.IsStockEmpty()) {
        auto mark = engine.GetMark();
        follow(engine.Make<StockAction>(false), mark);
    }
    return ways;
}

std::string Count() {
    std::ostringstream counts;
    for (int number : {2, 15, 17}) {
        LevelSurroundings surroundings;
        LevelConfig config;
        config.LevelSettings = Level(number);
        config.Seed = 11;
        SolitaireEngine engine(surroundings, FreeRandom(5));
        engine.Initialize(config);
        LogicExecutor executor(engine);
        executor.ExecuteUserAction(engine.Make<StockAction>(false));
        counts << "level " << number << " ways of 5 moves " << CountWays(engine, executor, 5) << "\n";
    }
    for (int number : {2, 15, 17}) {
        int64_t moves = 0, cards = 0;
        for (int seed = 1; seed <= 100; ++seed) {
            BotInput input;
            input.maxBranches = 20;
            BotExecutor bot;
            bot.SetFreeSeed(9);
            bot.Initialize(seed, "level", Level(number), input, LevelDifficulty::Regular, 0, nullptr);
            bot.Run();
            for (auto& stats : bot.CandidateStats())
                moves += stats.TotalMoves, cards += stats.OnlyDeckNextCard;
        }
        counts << "level " << number << " solver moves " << moves << " cards " << cards << "\n";
    }
    return counts.str();
}
}  // namespace

TEST(Rules, GiveTheSameGamesAsEver) {
    auto counts = Count();
    if (std::getenv("WRITE_COUNTS"))
        std::ofstream(File) << counts;
    std::ifstream file(File);
    EXPECT_EQ(counts, std::string(std::istreambuf_iterator<char>(file), {}));
}

TEST(Levels, ComeBackToTheirStartFromAnyGame) {
    for (int number = 1; Resources::Exists(Compose("Settings/Levels/Level", number)); ++number) {
        auto level = LevelSettings::Read(Resources::Read(Compose("Settings/Levels/Level", number)));
        EXPECT_EQ(level.FindFault(), "") << number;
        for (int seed = 1; seed <= 10; ++seed) {
            LevelSurroundings surroundings;
            LevelConfig config;
            config.LevelSettings = level.Input;
            config.Seed = seed;
            SolitaireEngine engine(surroundings, FreeRandom(static_cast<uint64_t>(seed)));
            engine.Initialize(config);
            LogicExecutor executor(engine);
            executor.ExecuteUserAction(engine.Make<StockAction>(false));
            auto start = DescribeLevel(engine);
            for (int i = 0; i < 60 && engine.GetEndResult().LevelCurrentState == LevelCurrentState::Continue; ++i) {
                CardActions actions;
                BestMove::GetAvailableActions(engine, actions);
                auto random = BestMove::GetRandomCardAction(engine, actions);
                if (random.action)
                    executor.ExecuteUserAction(*random.action);
                else if (!engine.StockController.IsStockEmpty())
                    executor.ExecuteUserAction(engine.Make<StockAction>(false));
            }
            while (engine.UndoLogicController.HasActions())
                executor.ExecuteUserAction(*engine.UndoLogicController.RemoveLastAction());
            EXPECT_EQ(DescribeLevel(engine), start) << number << ", seed " << seed;
        }
    }
}
