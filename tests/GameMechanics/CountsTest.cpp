#include "TestLevel.h"

#include "GameMechanics/Bots/BotExecutor.h"
#include "Utility/Log.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <thread>

// Counts the possible moves and those of the solver. The numbers in counts.txt change with every change of the rules. If the change is
// intended, save the new numbers with
//     WRITE_COUNTS=1 build/check/GameMechanicsTests --gtest_filter='Rules.*'
namespace {
constexpr const char* File = "tests/GameMechanics/counts.txt";
constexpr const char* Kinds[] = {"rigged", "ice",        "dough", "dealer",   "special", "covers",   "counting",
                                 "planes", "collecting", "yarn",  "elements", "binding", "carriers", "hiding"};

// Changes a card depending on its id, so that the level gets all special kinds of cards, among ordinary ones.
void MakeSpecial(CardSettingsInfo& card) {
    constexpr CardType Types[] = {CardType::Regular,    CardType::Regular,  CardType::Regular,       CardType::Regular,
                                  CardType::Joker,      CardType::FanCard,  CardType::DoubleJoker,   CardType::ExtraCards,
                                  CardType::Random,     CardType::PairCard, CardType::StrictlyColor, CardType::SuitlessCard,
                                  CardType::DoubleCard, CardType::Domino,   CardType::PairCard};
    card.CardType = Types[card.Id - 1];
    card.isRandom = card.CardType == CardType::Joker;
    card.Parameter = 3;  // cards in the bundle, and the cactus's level
    if (card.Id == 15)
        card.PairCardType = PairCardType::WaterPot;
    if (card.CardType == CardType::Random)
        for (auto type : {CardType::StrictlyColor, CardType::Domino, CardType::Joker})
            card.RandomCardOptions.push_back(CardSettingsInfo::CreateDefaultSettings(type));
}

// Puts the elements of this kind of level on the table, below the cards.
void PutElements(std::string_view kind, TestLevel& level) {
    if (kind == "planes")
        level.config.LevelSettings.Board.LevelEffects = {
            {LevelEffectType::Scroll, {}},
            {LevelEffectType::Airplane, {{2, AirplaneColor::Red}, {1, AirplaneColor::Red}, {2, AirplaneColor::Green}}}};
    if (kind == "dough")
        level.Put(R"({"ElementType": "Dough", "Id": 100, "Size": [700, 700]})");
    if (kind == "collecting")
        level.Put(R"({"ElementType": "Juicer", "Id": 100, "Amount": 3, "isRandom": true})")
            .Put(R"({"ElementType": "Mailbox", "Id": 101, "Amount": 2})");
    if (kind == "yarn")
        level.Put(R"({"ElementType": "SemaphoreCloud", "Id": 100, "BlockingElements": [1, 2]})")
            .Put(R"({"ElementType": "Semaphore", "Id": 101, "CloudsId": 100, "Conditions": [{"isRandom": true},
                     {"isRandom": true, "randomCardFilterType": "RandomSuit"}]})")
            .Put(R"({"ElementType": "RedCarpet", "Id": 102, "Conditions": [{"BlockedBy": [3, 4]},
                     {"CardFilter": {"TargetColor": "Red"}, "BlockedBy": [4]}]})");
    if (kind == "elements")
        level.Put(R"({"ElementType": "CuttingBoard", "Id": 100, "Size": [700, 700], "ShuffleCounter": 4})")
            .Put(R"({"ElementType": "MagicArea", "Id": 101, "Size": [700, 700], "counter": 3})")
            .Put(R"({"ElementType": "MegaDealer", "Id": 102, "Turns": 5, "spawnRects": [[0, 0, 100, 100], [200, 0, 100, 100]]})");
    if (kind == "hiding")
        level
            .Put(R"({"ElementType": "WindowBlinds", "Id": 100, "Size": [420, 200], "BlockingCards": [10, 11, 12],
                     "CycleSettings": {"OpenDuration": 2, "CloseDuration": 2, "RandomStartOpen": true}})")
            .Put(R"({"ElementType": "IceArea", "Id": 101, "position": [210, -90], "Size": [300, 100], "LayerCount": 2})")
            .Put(R"({"ElementType": "IceArea", "Id": 102, "position": [210, 5], "Size": [200, 80], "LayerCount": 1})");
    if (kind == "carriers")
        level
            .Put(
                R"({"ElementType": "Factory", "Id": 100, "RayCastSize": [400, 800], "RayCastPosition": [-210, 0], "BottomPosition": [-210, -200],
                     "ModulePosition": [-210, 95], "ModuleSize": [400, 20], "ProductSettings": {"EffectType": "Jelly", "isRandomColor": true}})")
            .Put(R"({"ElementType": "Slider", "Id": 101, "position": [220, 0], "Size": [400, 800], "LeftPosition": [120, 0],
                     "RightPosition": [320, 0], "StartRandom": true})");
}

// Gives some of the cards what this kind of level is about.
void ChangeLastCard(std::string_view kind, TestLevel& level, int row) {
    constexpr const char* Covers[] = {
        R"({"EffectType": "Jelly", "isRandomColor": true})",
        R"({"EffectType": "Oyster", "Parameter": 6, "isRandomColor": true, "RandomCardFilterType": "RandomSuit"})",
        R"({"EffectType": "PackedBox", "isRandomColor": true, "BoxEffectSettings": {"OpenDuration": 3, "CloseDuration": 2, "StartOpen": true}})",
        R"({"EffectType": "MagicBox", "BoxEffectSettings": {"OpenDuration": 2, "CloseDuration": 2, "StartOpen": true}})"};
    constexpr const char* Counting[] = {R"({"EffectType": "Bomb", "Parameter": 3})",
                                        R"({"EffectType": "Counter", "IsRandomCounter": true, "CounterValue": 2})",
                                        R"({"EffectType": "PaintRoller"})"};
    constexpr const char* Runways[] = {R"({"EffectType": "Runway", "AirplaneColorsList": {"AirplaneColors": ["Red"]}})",
                                       R"({"EffectType": "Runway", "AirplaneColorsList": {"AirplaneColors": ["Red", "Green"]}})"};
    constexpr auto Half = R"({"EffectType": "PaperMerge", "BoxEffectSettings": {"OpenDuration": 2, "StartOpen": true}})";
    constexpr const char* Bonds[] = {
        R"({"EffectType": "Scarf"})",
        R"({"EffectType": "Generator", "GeneratorSettings": {"EffectType": "Jelly", "BlockerLayer": 1, "isRandomColor": true}})",
        Half,
        R"({"EffectType": "Split"})",
        R"({"EffectType": "Tied", "CardFiltersList": {"CardFilters": [{"TargetColor": "Red"}, {"TargetColor": "Black"}]}})",
        R"({"EffectType": "Generator", "GeneratorSettings": {"EffectType": "Freeze", "BlockerLayer": 1, "Counter": 2}})",
        Half};

    auto& card = *level.last;
    int id = card.Id;
    bool isOdd = id % 2 == 1;
    if (kind == "collecting" && row == 0)
        card.BlockedBy.push_back(isOdd ? 100 : 101);
    if (kind == "yarn" && id <= 2)
        level.With(R"({"EffectType": "SemaphoreCloudHiddenEffect"})");
    if (kind == "yarn" && (id == 3 || id == 4))  // a condition of the carpet lies on both cards, another one only on card 4
        card.BlockedBy.push_back(102);
    if (kind == "yarn" && id == 4)
        card.BlockedBy.push_back(102);
    if (kind == "special")
        MakeSpecial(card);
    if (kind == "ice" && id % 4 == 1)
        level.With(Compose(R"({"EffectType": "Freeze", "Parameter": )", 1 + row % 2, "}"));
    if (kind == "covers" && isOdd)
        level.With(Covers[id / 2 % 4]);
    if (kind == "counting" && isOdd)
        level.With(Counting[id / 2 % 3]);
    if (kind == "binding" && isOdd)
        level.With(Bonds[id / 2 % 7]);
    if (kind == "planes") {
        card.position.y = static_cast<float>(800 - row * 400);
        if (row == 2)
            level.With(Runways[id % 2]);
    }
    if (kind == "dealer" && id % 6 == 1)
        level.With(R"({"EffectType": "CardDealer"})")
            .Change(
                R"({"CardDealerOptions": {"cards": [{"ElementType": "Card"}, {"ElementType": "Card"}], "spawnRects": [[0, 0, 100, 100]]}})");
    if (kind == "rigged") {
        card.isRigged = id <= 6;
        card.RiggedType = static_cast<RiggedType>(id % 6);
        card.isRiggedOnParent = id == 8;
    }
}

// Returns a small level with the mechanics of this kind (see Kinds). Each of its three rows of cards partly covers the next one. The ranks
// are random, except for some in the kind "rigged".
LevelSettingsInput SmallLevel(std::string_view kind) {
    TestLevel level;
    auto& settings = level.config.LevelSettings;
    PutElements(kind, level);
    int id = 0;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4 + row; ++column) {
            ++id;
            if (kind == "hiding" && id == 5)  // lies over two cards and below three
                level.Put(R"({"ElementType": "Bush", "Id": 103, "position": [-140, 50], "Size": [300, 150]})");
            level.Put(id, "AS", {static_cast<float>(column * 140 - 210 - row * 70), static_cast<float>(100 - row * 95), 0});
            level.last->isRigged = false;
            if (row < 2)
                level.last->BlockedBy = {id + 4 + row, id + 5 + row};
            ChangeLastCard(kind, level, row);
        }
    if (kind == "binding")
        level.Put(R"({"ElementType": "Rope", "Id": 100, "Points": [{"Id": 12}, {"Id": 14}]})");

    settings.Board.RandomnessAlgorithm = kind == "ice" ? RandomnessAlgorithm::Fast : RandomnessAlgorithm::Simple;
    for (int i = 0; i < 12; ++i) {
        auto card = CardSettingsInfo::CreateDefaultSettings(CardType::Regular);
        card.DeckRiggedType = static_cast<DeckRiggedType>(i % 3);
        settings.Board.RiggedDeck.push_back(card);
    }
    settings.Seeds.startDeckSize = 36;
    return settings;
}

// Returns how many different sequences of this many moves there are.
int64_t CountWays(SolitaireEngine& engine, LogicExecutor& executor, int moves) {
    if (moves == 0)
        return 1;

    int64_t ways = 0;
    auto follow = [&](BaseUserAction& action, const SolitaireEngine::Mark& mark) {
        executor.ExecuteUserAction(action);
        ways += CountWays(engine, executor, moves - 1);
        executor.ExecuteUserAction(*engine.UndoLogicController.RemoveLastAction());
        engine.RestoreMark(mark);
    };

    CardActions actions;
    BestMove::GetAvailableActions(engine, actions);
    List<int32_t> playableCards;
    for (auto* action : actions)
        playableCards.push_back(action->BaseCard.Id);
    for (int32_t card : playableCards) {
        auto mark = engine.GetMark();
        follow(*engine.TableController.FindCard(card)->CreateAction(), mark);
    }

    if (!engine.StockController.IsStockEmpty()) {
        auto mark = engine.GetMark();
        follow(engine.Make<StockAction>(/*isAutoCreated=*/false), mark);
    }
    return ways;
}

struct Solved {
    int64_t moves = 0, cards = 0;
    std::vector<int32_t> line;
    bool operator==(const Solved&) const = default;
};

Solved Solve(const LevelSettingsInput& level, int64_t seed, AlgorithmType algorithm = AlgorithmType::Backtracking, int branches = 20) {
    BotInput input;
    input.AlgorithmType = algorithm;
    input.maxBranches = branches;
    input.maxTopIdealDeckSize = 100;
    BotExecutor bot;
    bot.SetFreeSeed(9);
    bot.Initialize(seed, "small", level, input, LevelDifficulty::Regular, 0, nullptr);
    bot.Run();
    Solved solved;
    for (auto& stats : bot.CandidateStats())
        solved = {stats.TotalMoves, stats.OnlyDeckNextCard, bot.BestLine()};
    return solved;
}

std::string Count() {
    std::ostringstream counts;
    for (auto* kind : Kinds) {
        auto level = SmallLevel(kind);
        int64_t ways = 0;
        for (int seed = 1; seed <= 10; ++seed) {
            LevelContext context;
            LevelConfig config;
            config.LevelSettings = level;
            config.Seed = seed;
            SolitaireEngine engine(context, FreeRandom(5));
            engine.Initialize(config);
            LogicExecutor executor(engine);
            executor.ExecuteUserAction(engine.Make<StockAction>(false));
            ways += CountWays(engine, executor, 5);
        }
        counts << kind << ": ways of 5 moves " << ways;
        for (auto algorithm : {AlgorithmType::Backtracking, AlgorithmType::Random}) {
            Solved sum;
            for (int seed = 1; seed <= 100; ++seed) {
                auto solved = Solve(level, seed, algorithm);
                sum.moves += solved.moves;
                sum.cards += solved.cards;
            }
            counts << (algorithm == AlgorithmType::Random ? ", at random " : ", solved with ") << sum.moves << " moves and " << sum.cards
                   << " cards";
        }
        counts << "\n";
    }
    return counts.str();
}
}  // namespace

TEST(Rules, MatchSavedMoveCounts) {
    auto counts = Count();
    if (std::getenv("WRITE_COUNTS"))
        std::ofstream(File) << counts;
    std::ifstream file(File);
    EXPECT_EQ(counts, std::string(std::istreambuf_iterator<char>(file), {}));
}

TEST(Solvers, FindSameLinesInParallel) {
    auto level = SmallLevel("ice");
    constexpr int Seeds = 64;
    std::vector<Solved> alone(Seeds), together(Seeds);
    for (int seed = 0; seed < Seeds; ++seed)
        alone[seed] = Solve(level, seed + 1);
    {
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < 8; ++thread)
            threads.emplace_back([&, thread] {
                for (int seed = thread; seed < Seeds; seed += 8)
                    together[seed] = Solve(level, seed + 1);
            });
    }
    EXPECT_TRUE(alone == together);
    EXPECT_FALSE(alone[0].line.empty());
}

TEST(Solvers, BestLineWinsNewGame) {
    for (auto* kind : Kinds) {
        auto small = SmallLevel(kind);
        int played = 0;
        for (int seed = 1; seed <= 20; ++seed) {
            auto solved = Solve(small, seed);
            if (solved.line.empty() || solved.cards > small.Seeds.startDeckSize)
                continue;  // the solver goes on drawing when the deck is empty
            ++played;
            TestLevel level;
            level.config.LevelSettings = small;
            level.config.Seed = seed;
            level.engine.emplace(level.context, FreeRandom(1));
            level.engine->Initialize(level.config);
            level.executor.emplace(*level.engine);
            for (int32_t card : solved.line)
                card ? void(level.Tap(card)) : level.Draw();
            EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won) << kind << ", seed " << seed;
        }
        EXPECT_GT(played, 5) << kind;
    }
}
