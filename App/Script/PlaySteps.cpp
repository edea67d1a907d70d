// Script steps that play levels on the screen, or win them without showing them.

#include "App/Script/ScriptGame.h"
#include "Utility/Text/ScriptLine.h"
#include "App/Script/ScriptStep.h"
#include "Engine/Frame/Time.h"
#include "Engine/Input/Input.h"
#include "Features/MomsGift/MomsGiftModel.h"
#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/Bots/WinRateBotExecutor.h"
#include "GameMechanics/Mechanics/Goals/LevelGoalsController.h"
#include "Model/Level/LevelModel.h"
#include "Model/Level/PlayerLevelContext.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/UserStateModel.h"
#include "Settings/Levels/LevelSettingsLoader.h"
#include "Utility/ClassName.h"
#include "Utility/Log.h"
#include "View/AutoPlay/AutoBotHomePlayer.h"
#include "View/AutoPlay/AutoBotLevelPlayer.h"
#include "View/AutoPlay/AutoBotPlayer.h"
#include "View/Home/MainScreenController.h"
#include "View/Level/LevelStarter.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/QuitLevelPopup.h"
#include "View/Popup/Popup.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <stdexcept>

namespace {
Ref<LevelViewController> FindLevel() {
    auto level = AutoBotLevelPlayer::FindLevel();
    if (!level)
        throw std::runtime_error("there is no level on the screen");
    return level;
}

void Finish(ScriptGame& game, float seconds, Routine playing) {
    auto running = AutoBotLevelPlayer::Instance().StartRoutine(std::move(playing));
    for (float time = 0; running.IsRunning(); time += ScriptGame::Frame) {
        if (time > seconds)
            throw std::runtime_error(Compose("the level isn't over after ", seconds, " seconds"));
        game.Step();
    }
}

// Lets the auto player play the level, also with the wildcards and extra cards that the player owns.
void Play(ScriptGame& game, ScriptLine& line) {
    auto level = FindLevel();
    Finish(game, line.Number("seconds", 60), AutoBotLevelPlayer::PlayCards(level, AutoSupplies::Owned));
    if (!level || !level->IsSettled())
        throw std::runtime_error("the level is lost: no card fits, and the stock is empty");
}

// ---- Planned moves

int32_t Plan(SolitaireEngine& engine) {
    engine.OnlyLogic = true;
    CardActions actions;
    BestMove::GetAvailableActions(engine, actions);
    auto* best = BestMove::GetPlannedCardAction(engine, actions).action;
    return best ? best->BaseCard.Id : 0;
}

// Searches for the best move in a forked process, because the search makes moves and the level on the screen must not change. Returns null
// if no move is left.
Card* FindPlannedCard(SolitaireEngine& engine) {
    int ends[2];
    if (pipe(ends) != 0)
        throw std::runtime_error("can't plan a move: the system has no free pipe");
    auto thinker = fork();
    if (thinker == 0) {
        int32_t card = Plan(engine);
        _exit(write(ends[1], &card, sizeof card) == sizeof card ? 0 : 1);
    }
    close(ends[1]);
    int32_t card = 0;
    bool isPlanned = read(ends[0], &card, sizeof card) == sizeof card;
    close(ends[0]);
    if (thinker > 0)
        waitpid(thinker, nullptr, 0);
    if (!isPlanned)
        throw std::runtime_error("the process that plans the move has failed");
    return card ? engine.TableController.FindCard(card) : nullptr;
}

void Think(ScriptGame& game, ScriptLine& line) {
    int moves = line.IsOver() ? 1 : line.Integer("a number of moves");
    Finish(game, 20 + 10 * static_cast<float>(moves),
           AutoBotLevelPlayer::PlayCards(FindLevel(), AutoSupplies::Deck, {FindPlannedCard, moves}));
}

// ---- Winning and losing

// Plays the level with the planning bot, so that events count a realistic game. When the bot gets stuck, buys extra cards without paying
// for them. Returns an empty result if the level isn't over after 50 purchases.
LevelEndResultState PlayOutOfSight(SolitaireEngine& engine) {
    constexpr int MostPurchases = 50;
    WinRateBotExecutor player(engine, WinRateBotType::Thinking);
    for (int i = 0; i < MostPurchases; ++i) {
        player.Run();
        if (auto result = engine.GetEndResult(); result.LevelCurrentState != LevelCurrentState::Continue)
            return result;
        engine.StockController.BuyCards(false);
    }
    return {};
}

void WinOutOfSight() {
    constexpr int MostTries = 20;
    auto& model = LevelModel::Instance();
    model.StartLevel(ProgressionModel::Instance().NexLevel(), MomsGiftModel::Instance().GetStartingData(), false, 0, {}, std::nullopt);
    auto settings = LevelSettingsLoader::Load(model.LevelJourneySettings.InternalLevel);
    for (int i = 1;; ++i) {
        auto config = model.CreateLevelConfig(settings.CloneInput(), settings.LastResimulatedTimestamp);
        PlayerLevelContext context;
        SolitaireEngine engine(context);
        engine.Initialize(config);
        engine.Rule<LevelGoalsController>().Initialize();  // the quests in Features/Family read the goals
        auto result = PlayOutOfSight(engine);
        if (result.LevelCurrentState != LevelCurrentState::Won && i < MostTries)
            continue;
        result.LevelCurrentState = LevelCurrentState::Won;
        engine.OnLevelFinished(result);
        model.FinishLevel(result, engine);
        return UserStateModel::Instance().OnLevelFinished(*model.LevelFinishedArgs);
    }
}

Ref<LevelViewController> WaitForDeal(ScriptGame& game) {
    auto level = FindLevel();
    Finish(game, 20, AutoBotLevelPlayer::WatchDeal(level));
    if (level->IsSettled())
        throw std::runtime_error("the level is over");
    return level;
}

void WinAtOnce(ScriptGame& game) {
    auto level = WaitForDeal(game);
    auto& engine = level->SolitaireEngine();
    for (auto* element : engine.TableController.GetTableElements())  // removing the elements also completes the goals
        engine.RemoveElementFromTable(*element);
    level->OnMoveFinished();
    game.Step();
}

void Lose(ScriptGame& game, ScriptLine&) {
    QuitLevelPopup::Show(*WaitForDeal(game), QuitReason::RegularEndGame)->GiveUp();
    game.Step();
}

void Win(ScriptGame& game, ScriptLine& line) {
    if (line.IsOver())
        return WinAtOnce(game);
    if (auto level = AutoBotLevelPlayer::FindLevel(); level && !level->IsSettled())
        throw std::runtime_error("first finish the level on the screen with win or lose");
    for (int levels = line.Integer("a number of levels"); levels > 0; --levels) {
        WinOutOfSight();
        game.Step();
    }
    LevelStarter::GoHome();
    game.Step();
}

// ---- Playing on and on

int errors = 0;

// Lets the auto player continue from any screen until it has finished this number of levels. Fails if an error was logged.
void PlayOn(ScriptGame& game, ScriptLine& line) {
    errors = 0;
    SetLogListener([](LogLevel level, std::string_view) { errors += level == LogLevel::Error; });
    Finally finish([] {
        SetLogListener(nullptr);
        Time::SetScale(1);
    });
    AutoBotPlayer::Begin();
    auto& player = AutoBotPlayer::Instance();
    auto& results = player.SoFar();
    int last = results.Levels() + (line.IsOver() ? 1 : line.Integer("a number of levels"));
    while (results.Levels() < last)
        game.Step();
    player.SetEnabled(false);
    std::printf("won %d levels, lost %d; errors: %d\n", results.won, results.lost, errors);
    if (errors > 0)
        throw std::runtime_error("errors were logged");
}

// Lets the auto player follow and close everything that the home screen opens by itself. Prints a line for each popup, and for each time
// that touches were disabled for more than 2 seconds.
void ClickThrough(ScriptGame& game, ScriptLine& line) {
    float seconds = line.Number("seconds", 60);
    game.WaitFor(seconds, "home didn't open", [] { return static_cast<bool>(MainScreenController::Instance); });
    if (!line.IsOver())
        game.Film(line.Word("a name"), 0.5f);
    auto watching = AutoBotLevelPlayer::Instance().StartRoutine(AutoBotHomePlayer::ClickThrough());
    Ref<Popup> last;
    float deaf = 0;
    for (float time = 0; watching.IsRunning(); time += ScriptGame::Frame) {
        if (time > seconds)
            throw std::runtime_error(Compose("home still shows something after ", seconds, " seconds"));
        auto popup = PopupManager::Instance().TopPopup();
        if (popup && popup != last)
            std::printf("%5.1f %s (%d)\n", time, std::string(ClassNameOf(*popup)).c_str(), PopupManager::Instance().NumOfPopups());
        last = popup;
        if (Input::IsEnabled() && deaf > 2)
            std::printf("%5.1f touches were disabled for %.1f seconds\n", time, deaf);
        deaf = Input::IsEnabled() ? 0 : deaf + ScriptGame::Frame;
        game.Step();
    }
    game.Film({});
    std::fflush(stdout);
}
}  // namespace

SCRIPT_STEP(play, Play)
SCRIPT_STEP(think, Think)
SCRIPT_STEP(win, Win)
SCRIPT_STEP(lose, Lose)
SCRIPT_STEP(auto, PlayOn)
SCRIPT_STEP(news, ClickThrough)
