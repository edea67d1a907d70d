#include "GameMechanics/Bots/BotExecutor.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoardSettings.h"
#include "GameMechanics/Mechanics/MagicArea/MagicAreaSettings.h"
#include "GameMechanics/Mechanics/MegaDealer/MegaDealerSettings.h"
#include "GameMechanics/Mechanics/WindowBlinds/WindowBlindsSettings.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "GameMechanics/UserActions/StockAction.h"
#include "Utility/Json.h"
#include "Utility/Log.h"

#include <chrono>
#include <cstdio>
#include <cstring>

// Measures how fast the rules are without a screen. An argument selects a single measurement, for example to count its instructions.

namespace {
// Returns a level with rows of cards. Each row covers the one behind it.
LevelSettingsInput MakeTable(int cards, int columns) {
    LevelSettingsInput level;
    for (int i = 0; i < cards; ++i) {
        auto card = std::make_unique<CardSettingsInfo>();
        card->Id = i + 1;
        card->position = {static_cast<float>(i % columns) * 70 - 240, static_cast<float>(i / columns) * -60, 0};
        for (int over : {i + columns, i + columns + 1})
            if (over < cards && (over % columns || over == i + columns))
                card->BlockedBy.push_back(over + 1);
        level.Board.allTableObjects.emplace_back(std::move(card));
    }
    return level;
}

template <class Run>
void Measure(const char* name, Run run) {
    auto start = std::chrono::steady_clock::now();
    double count = run();
    std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    std::printf("%-36s %12.0f per second\n", name, count / time.count());
}

// Adds ten uncovered cards, each with an effect that counts every move.
void AddCounting(LevelSettingsInput& level) {
    constexpr CardEffectType Types[] = {CardEffectType::Box, CardEffectType::Bomb, CardEffectType::Counter, CardEffectType::PaintRoller,
                                        CardEffectType::MagicBox};
    for (int i = 0; i < 10; ++i) {
        auto card = std::make_unique<CardSettingsInfo>();
        card->Id = 101 + i;
        card->position = {static_cast<float>(i) * 60 - 270, 300, 0};
        auto effect = CardEffectSettings::CreateDefaultSettings(Types[static_cast<size_t>(i) % std::size(Types)]);
        effect.Parameter = 50;
        effect.BoxEffectSettings = BoxEffectSettings{.OpenDuration = 3, .CloseDuration = 2};
        card->EffectsList.push_back(effect);
        level.Board.allTableObjects.emplace_back(std::move(card));
    }
}

// Makes all uncovered cards runways, and adds four planes.
void AddPlanes(LevelSettingsInput& level) {
    for (auto& element : level.Board.allTableObjects)
        if (element->BlockedBy.empty()) {
            auto runway = CardEffectSettings::CreateDefaultSettings(CardEffectType::Runway);
            runway.AirplaneColorsList = {{AirplaneColor::Red, AirplaneColor::Green}};
            static_cast<CardSettingsInfo&>(*element).EffectsList.push_back(runway);
        }
    std::vector<AirplaneSettings> planes(4, {50, AirplaneColor::Red});
    planes[0].Color = AirplaneColor::Green;
    level.Board.LevelEffects.push_back({LevelEffectType::Airplane, planes});
}

// If isShuffling, adds a cutting board that restacks its cards on every move. Otherwise adds one of each element that counts moves, with
// counters so high that none of them acts. Also adds a dozen cards, which lie on these elements.
void AddElements(LevelSettingsInput& level, bool isShuffling) {
    constexpr float Side = 900;
    CuttingBoardSettings board;
    MagicAreaSettings mat;
    MegaDealerSettings dealer;
    board.Id = 201, mat.Id = 202, dealer.Id = 203;
    board.position = mat.position = {0, 1000, 0};
    board.Size = mat.Size = {Side, Side};
    board.ShuffleCounter = isShuffling ? 1 : 50;
    mat.counter = dealer.Turns = 50;
    dealer.spawnRects = {{0, 0, 100, 100}};
    auto& elements = level.Board.allTableObjects;
    elements.emplace_back(board.Clone());
    if (!isShuffling) {
        WindowBlindsSettings blinds;
        blinds.Id = 204;
        blinds.Size = {200, 200};
        blinds.BlockingCards = {101, 102};
        blinds.CycleSettings = {.StartOpen = true, .OpenDuration = 50, .CloseDuration = 50};
        elements.emplace_back(mat.Clone());
        elements.emplace_back(dealer.Clone());
        elements.emplace_back(blinds.Clone());
    }
    for (int i = 0; i < 12; ++i) {
        auto card = std::make_unique<CardSettingsInfo>();
        card->Id = 101 + i;
        card->position = {static_cast<float>(i % 4) * 70, 1000 + static_cast<float>(i / 4) * 80, 0};
        elements.emplace_back(std::move(card));
    }
}

// Puts all cards on an element of this kind: a belt, or a factory, which is a belt with a machine. Each card is covered by the next one.
void AddBelt(LevelSettingsInput& level, std::string_view kind) {
    auto& elements = level.Board.allTableObjects;
    float y = 1200;
    for (auto& card : elements) {
        card->position = {400, y -= 80, 0};
        card->BlockedBy.clear();
        if (&card != &elements.back())
            card->BlockedBy.push_back(card->Id + 1);
    }
    auto belt = Compose(R"([{"ElementType": ")", kind, R"(", "Id": 100, "RayCastSize": [200, 4000], "RayCastPosition": [400, 0],)",
                        R"("BottomPosition": [400, -420], "ModulePosition": [400, 0], "ModuleSize": [200, 130],)",
                        R"("ProductSettings": {"EffectType": "Freeze"}}])");
    elements.push_back(std::move(FromJson<std::vector<ClonePtr<TableElementSettings>>>(belt).front()));
}

// Puts all cards on a luggage track, one on each of its parts.
void AddTrack(LevelSettingsInput& level) {
    auto& elements = level.Board.allTableObjects;
    float x = -1050;
    for (auto& card : elements) {
        card->position = {x += 100, 0, 0};
        card->BlockedBy.clear();
    }
    auto track =
        Compose(R"([{"ElementType": "LuggageTrack", "Id": 100, "Size": [1700, 250], "RayCastSize": [2000, 250], "MovementParts": )",
                elements.size(), "}]");
    elements.push_back(std::move(FromJson<std::vector<ClonePtr<TableElementSettings>>>(track).front()));
}

enum class With { Nothing, Streaks, Counting, Scroll, Planes, Elements, Shuffle, Belt, Factory, Track };

double PlayAndUndo(With what) {
    LevelContext context;
    LevelConfig config;
    bool hasElements = what == With::Elements || what == With::Shuffle, isBelt = what == With::Belt || what == With::Factory;
    config.LevelSettings = MakeTable(what == With::Counting ? 18 : hasElements ? 16 : isBelt || what == With::Track ? 20 : 28, 7);
    if (hasElements)
        AddElements(config.LevelSettings, what == With::Shuffle);
    if (what == With::Counting)
        AddCounting(config.LevelSettings);
    if (what == With::Scroll)
        config.LevelSettings.Board.LevelEffects.push_back({LevelEffectType::Scroll, {}});
    if (what == With::Planes)
        AddPlanes(config.LevelSettings);
    if (isBelt)
        AddBelt(config.LevelSettings, what == With::Belt ? "DirectionalScroll" : "Factory");
    if (what == With::Track)
        AddTrack(config.LevelSettings);
    if (what == With::Streaks)
        config.LevelStreakSettings = {.StreakEnabled = true,
                                      .Streaks = {{5, {StreakRewardType::Coins, 20}}},
                                      .NextStreakEnabled = true,
                                      .NextCardStreaks = {{20, {StreakRewardType::Coins, 20}}}};
    config.LevelSettings.Seeds.startDeckSize = 20;
    config.Seed = 3;
    SolitaireEngine engine(context, FreeRandom(1));
    engine.Initialize(config);
    LogicExecutor executor(engine);
    executor.ExecuteUserAction(engine.Make<StockAction>(false));
    CardActions actions;
    while (true) {
        BestMove::GetAvailableActions(engine, actions);
        if (!actions.empty())
            break;
        executor.ExecuteUserAction(engine.Make<StockAction>(false));
    }
    auto& card = actions[0]->BaseCard;
    constexpr int Moves = 1'000'000;
    for (int i = 0; i < Moves; ++i) {
        auto mark = engine.GetMark();
        executor.ExecuteUserAction(*card.CreateAction());
        executor.ExecuteUserAction(*engine.UndoLogicController.RemoveLastAction());
        engine.GiveBack(mark);
    }
    return Moves;
}

double RandomGames() {
    auto level = MakeTable(52, 8);
    BotInput input;
    input.AlgorithmType = AlgorithmType::Random;
    input.maxTopIdealDeckSize = 100;
    constexpr int Games = 20000;
    for (int i = 0; i < Games; ++i) {
        BotExecutor bot;
        bot.SetFreeSeed(static_cast<uint64_t>(i));
        bot.Initialize(i + 1, "table", level, input, LevelDifficulty::Regular, 0, nullptr);
        bot.Run();
    }
    return Games;
}

double Solve() {
    auto level = MakeTable(28, 7);
    double positions = 0;
    for (int seed = 1; seed <= 20; ++seed) {
        BotInput input;
        input.maxBranches = 3000;
        BotExecutor bot;
        bot.SetFreeSeed(1);
        bot.Initialize(seed, "table", level, input, LevelDifficulty::Regular, 0, nullptr);
        bot.Run();
        positions += static_cast<double>(bot.Positions());
    }
    return positions;
}

struct Measurement {
    const char* name;
    const char* what;
    double (*run)();
};
constexpr Measurement Measurements[] = {
    {"moves", "moves played and undone", [] { return PlayAndUndo(With::Nothing); }},
    {"streaks", "the same with both streaks", [] { return PlayAndUndo(With::Streaks); }},
    {"counting", "the same with ten effects that count", [] { return PlayAndUndo(With::Counting); }},
    {"scroll", "the same in a tall level", [] { return PlayAndUndo(With::Scroll); }},
    {"planes", "the same with four planes", [] { return PlayAndUndo(With::Planes); }},
    {"elements", "the same with board, mat, box and blinds", [] { return PlayAndUndo(With::Elements); }},
    {"shuffle", "the same with a dozen cards shuffled", [] { return PlayAndUndo(With::Shuffle); }},
    {"belt", "the same on a belt of 20 cards", [] { return PlayAndUndo(With::Belt); }},
    {"factory", "the same in a factory", [] { return PlayAndUndo(With::Factory); }},
    {"track", "the same on a full luggage track", [] { return PlayAndUndo(With::Track); }},
    {"games", "random games of 52 cards", RandomGames},
    {"solve", "positions solved, 28 cards", Solve},
};
}  // namespace

int main(int count, char** arguments) {
    bool isFound = false;
    for (auto& [name, what, run] : Measurements)
        if (count < 2 || !std::strcmp(arguments[1], name)) {
            Measure(what, run);
            isFound = true;
        }
    if (isFound)
        return 0;
    std::fputs("RulesBenchmark [NAME]\nMeasures how fast the rules run. NAME selects one of these measurements:", stderr);
    for (auto& measurement : Measurements)
        std::fprintf(stderr, " %s", measurement.name);
    std::fputs("\n", stderr);
    return 2;
}
