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

// Advances the game until the routine has ended. Throws if that takes longer than this.
void RunUntilEnd(ScriptGame& game, float maxSeconds, Routine routine) {
    auto running = AutoBotLevelPlayer::Instance().StartRoutine(std::move(routine));
    for (float time = 0; running.IsRunning(); time += ScriptGame::Frame) {
        if (time > maxSeconds)
            throw std::runtime_error(Compose("the level isn't over after ", maxSeconds, " seconds"));
        game.Step();
    }
}

// Lets the auto player play the level, also with the wildcards and extra cards that the player owns.
void Play(ScriptGame& game, ScriptLine& line) {
    auto level = FindLevel();
    RunUntilEnd(game, line.Number("seconds", 60), AutoBotLevelPlayer::PlayCards(level, AutoSupplies::Owned));
    bool isWon = level && level->IsSettled();
    if (!isWon)
        throw std::runtime_error("the level is lost: no card fits, and the stock is empty");
}

// ---- Planned moves

// Returns the id of the card to play, or 0 if no move is left. Makes moves while it searches.
int32_t FindBestCardId(SolitaireEngine& engine) {
    engine.OnlyLogic = true;  // no screen shows the moves of the search
    CardActions actions;
    BestMove::GetAvailableActions(engine, actions);
    auto* best = BestMove::GetPlannedCardAction(engine, actions).action;
    return best ? best->BaseCard.Id : 0;
}

// Searches for the best move in a forked process, because the search makes moves and the level on the screen must not change. Returns null
// if no move is left.
Card* FindPlannedCard(SolitaireEngine& engine) {
    int pipeEnds[2];
    if (pipe(pipeEnds) != 0)
        throw std::runtime_error("can't plan a move: the system has no free pipe");
    auto [readEnd, writeEnd] = pipeEnds;

    auto child = fork();
    if (child == 0) {
        int32_t cardId = FindBestCardId(engine);
        bool isSent = write(writeEnd, &cardId, sizeof cardId) == sizeof cardId;
        _exit(isSent ? 0 : 1);
    }

    close(writeEnd);
    int32_t cardId = 0;
    bool isReceived = read(readEnd, &cardId, sizeof cardId) == sizeof cardId;
    close(readEnd);
    if (child > 0)
        waitpid(child, nullptr, 0);
    if (!isReceived)
        throw std::runtime_error("the process that plans the move has failed");
    return cardId ? engine.TableController.FindCard(cardId) : nullptr;
}

// Plays the number of moves in the line, each chosen as by a player who thinks ahead.
void PlayPlannedMoves(ScriptGame& game, ScriptLine& line) {
    int moves = line.IsOver() ? 1 : line.Integer("a number of moves");
    float maxSeconds = 20 + 10 * static_cast<float>(moves);
    RunUntilEnd(game, maxSeconds, AutoBotLevelPlayer::PlayCards(FindLevel(), AutoSupplies::Deck, {FindPlannedCard, moves}));
}

// ---- Winning and losing

// Plays the level with the planning bot, so that events count a realistic game. When the bot gets stuck, buys extra cards without paying
// for them. Returns an empty result if the level isn't over after 50 purchases.
LevelEndResultState PlayWithoutScreen(SolitaireEngine& engine) {
    constexpr int MostPurchases = 50;
    WinRateBotExecutor player(engine, WinRateBotType::Thinking);
    for (int i = 0; i < MostPurchases; ++i) {
        player.Run();
        auto result = engine.GetEndResult();
        if (result.LevelCurrentState != LevelCurrentState::Continue)
            return result;
        engine.StockController.BuyCards(/*paid=*/false);
    }
    return {};
}

// Plays the next level until it is won. If that doesn't work out in 20 games, counts the last one as won.
void WinWithoutScreen() {
    constexpr int MaxTries = 20;
    auto& model = LevelModel::Instance();
    model.StartLevel(ProgressionModel::Instance().NexLevel(), MomsGiftModel::Instance().GetStartingData(), /*resetRiggedCards=*/false,
                     /*bonusDeckCards=*/0, /*powerUps=*/{}, /*powerUpBonusReward=*/std::nullopt);
    auto settings = LevelSettingsLoader::Load(model.LevelJourneySettings.InternalLevel);
    for (int i = 1;; ++i) {
        auto config = model.CreateLevelConfig(settings.CloneInput(), settings.LastResimulatedTimestamp);
        PlayerLevelContext context;
        SolitaireEngine engine(context);
        engine.Initialize(config);
        engine.Rule<LevelGoalsController>().Initialize();  // the quests in Features/Family read the goals
        auto result = PlayWithoutScreen(engine);
        bool isWon = result.LevelCurrentState == LevelCurrentState::Won;
        if (!isWon && i < MaxTries)
            continue;

        result.LevelCurrentState = LevelCurrentState::Won;
        engine.OnLevelFinished(result);
        model.FinishLevel(result, engine);
        UserStateModel::Instance().OnLevelFinished(*model.LevelFinishedArgs);
        return;
    }
}

// Waits until all cards of the level on the screen are dealt.
Ref<LevelViewController> WaitForDeal(ScriptGame& game) {
    auto level = FindLevel();
    RunUntilEnd(game, 20, AutoBotLevelPlayer::WaitUntilDealt(level));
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

// The step "win" wins the level on the screen. With a number, as in "win 5", it wins the next levels without showing them.
void Win(ScriptGame& game, ScriptLine& line) {
    if (line.IsOver()) {
        WinAtOnce(game);
        return;
    }

    auto level = AutoBotLevelPlayer::FindLevel();
    if (level && !level->IsSettled())
        throw std::runtime_error("first finish the level on the screen with win or lose");
    int levels = line.Integer("a number of levels");
    for (int i = 0; i < levels; ++i) {
        WinWithoutScreen();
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
    SetLogListener([](LogLevel level, std::string_view) {
        if (level == LogLevel::Error)
            ++errors;
    });
    Finally cleanUp([] {
        SetLogListener(nullptr);
        Time::SetScale(1);  // AutoBotPlayer::Begin() has doubled the speed
    });

    AutoBotPlayer::Begin();
    auto& player = AutoBotPlayer::Instance();
    auto& results = player.ResultsSoFar();
    int levelsToPlay = line.IsOver() ? 1 : line.Integer("a number of levels");
    int levelsAtEnd = results.Levels() + levelsToPlay;
    while (results.Levels() < levelsAtEnd)
        game.Step();
    player.SetEnabled(false);

    std::printf("won %d levels, lost %d; errors: %d\n", results.won, results.lost, errors);
    if (errors > 0)
        throw std::runtime_error("errors were logged");
}

// Lets the auto player follow and close everything that the home screen opens by itself. Prints a line for each popup, and for each time
// that touches were disabled for more than 2 seconds.
void TapUntilIdle(ScriptGame& game, ScriptLine& line) {
    float maxSeconds = line.Number("seconds", 60);
    game.WaitFor(maxSeconds, "home didn't open", [] { return static_cast<bool>(MainScreenController::Instance); });
    if (!line.IsOver())
        game.Film(line.Word("a name"), 0.5f);

    auto autoPlayer = AutoBotLevelPlayer::Instance().StartRoutine(AutoBotHomePlayer::TapUntilIdle());
    Ref<Popup> lastPopup;
    float secondsDisabled = 0;
    for (float time = 0; autoPlayer.IsRunning(); time += ScriptGame::Frame) {
        if (time > maxSeconds)
            throw std::runtime_error(Compose("home still shows something after ", maxSeconds, " seconds"));

        auto popup = PopupManager::Instance().TopPopup();
        if (popup && popup != lastPopup)
            std::printf("%5.1f %s (%d)\n", time, std::string(ClassNameOf(*popup)).c_str(), PopupManager::Instance().NumOfPopups());
        lastPopup = popup;

        if (Input::IsEnabled() && secondsDisabled > 2)
            std::printf("%5.1f touches were disabled for %.1f seconds\n", time, secondsDisabled);
        secondsDisabled = Input::IsEnabled() ? 0 : secondsDisabled + ScriptGame::Frame;
        game.Step();
    }
    game.Film({});  // stop saving pictures
    std::fflush(stdout);
}
}  // namespace

SCRIPT_STEP(play, Play)
SCRIPT_STEP(think, PlayPlannedMoves)
SCRIPT_STEP(win, Win)
SCRIPT_STEP(lose, Lose)
SCRIPT_STEP(auto, PlayOn)
SCRIPT_STEP(news, TapUntilIdle)
