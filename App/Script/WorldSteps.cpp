// Script steps that change what a player can't change by touching the screen: progress, rewards, the clock and the game server.

#include "App/GameRun.h"
#include "App/Script/ScriptGame.h"
#include "GameMechanics/Data/RewardType.h"
#include "Utility/Text/ScriptLine.h"
#include "App/Script/ScriptStep.h"
#include "App/TestServices.h"
#include "Communication/DnsResolver.h"
#include "Engine/Input/Input.h"
#include "Engine/Network/Http.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Time/Millis.h"
#include "View/Debug/DebugPopup.h"
#include "View/Home/MainScreenController.h"
#include "View/StartUp/LoginController.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace {
// ---- The player

// Logs in again, as a player who has won the number of levels in the line, and waits for the home screen.
void ReachLevel(ScriptGame& game, ScriptLine& line) {
    int levels = line.Integer("a number of won levels");
    if (levels <= 0)
        throw std::runtime_error("home opens only after the first won level, so the number must be at least 1");
    LoginController::FirstWins = levels;
    DebugPopup::Relogin();
    game.Step();
    game.WaitFor(30, "home didn't open", [] { return MainScreenController::Instance && !World::Get().IsLoadingScene(); });
}

// Gives the player a reward, such as "Coins 5000". A negative number of lives takes lives away.
void Give(ScriptGame& game, ScriptLine& line) {
    auto json = Json::Object();
    json.Set("RewardType", line.Word("a kind of reward"));
    Reward reward;
    FromJson(json, reward, {.refuseUnknown = true});
    Reward::AssignValue(reward, line.Integer("an amount or a number of minutes"));

    if (reward.RewardType == RewardType::Lives)
        while (reward.Amount < 0) {  // unlike Assign, LoseLive also starts the timer that refills lives
            WalletModel::Instance().LoseLive(RewardSource::Debug);
            ++reward.Amount;
        }
    if (reward.IsValid())
        reward.Assign(RewardSource::Debug);
    game.Step();
}

// Runs a command of the developers' menu. If the command opens an input popup, answers it with the rest of the line.
void ChooseInMenu(ScriptGame& game, ScriptLine& line) {
    auto text = line.Rest("a command of the developers' menu");
    std::string knownTitles;
    for (auto& command : DebugButtonData::All()) {
        std::string_view title = command.Title;
        knownTitles += Compose(knownTitles.empty() ? "" : ", ", title);
        bool hasValue = text.size() > title.size();
        bool isMeant = text.starts_with(title) && (!hasValue || text[title.size()] == ' ');
        if (!isMeant)
            continue;

        command.Callback();
        game.Step();
        if (hasValue) {
            auto question = PopupManager::Instance().GetPopup<DebugInputPopup>();
            if (!question)
                throw std::runtime_error(Compose("\"", title, "\" doesn't ask for a value"));
            question->Answer(text.substr(title.size() + 1));
            game.Step();
        }
        return;
    }
    throw std::runtime_error(Compose("there is no \"", text, "\" in the menu: ", knownTitles));
}

// ---- The server

// Sends a command for tests to the game server, for example to delay its answers. Throws if the server refuses it.
void SendServerCommand(ScriptGame& game, const Json& command) {
    HttpRequest request{.url = DnsResolver::MainServerAddress + "/control", .body = command.ToText(), .isPost = true};
    request.headers = {{"Content-Type", "application/json"}};
    if (auto* key = std::getenv("CONTROL_KEY"))  // for a server that was started by hand
        request.headers.push_back({"X-CONTROL-KEY", key});

    auto call = Http::Send(std::move(request));
    game.WaitFor(10, "the server didn't answer", [&] { return call.IsOver(); });
    auto answer = call.await_resume();
    if (!answer.Succeeded())
        throw std::runtime_error(Compose("the server: ", answer.body.empty() ? answer.message : answer.body));
}

// Makes the game server slow, lets it refuse requests or not answer at all, or returns it to normal ("well"). JSON is sent as it is.
void ChangeServer(ScriptGame& game, ScriptLine& line) {
    auto mode = line.Word("well, slow, refuses, silent, or JSON for /control");
    bool isJson = mode.starts_with('{');
    if (isJson) {
        auto text = line.IsOver() ? mode : Compose(mode, " ", line.Rest("the rest"));
        SendServerCommand(game, Json::Parse(text));
        return;
    }

    auto command = Json::Object();
    if (mode == "slow")
        command.Set("delay", line.Number("seconds"));
    else if (mode == "refuses")
        command.Set("status", 503);
    else if (mode == "silent")
        command.Set("isLost", true);
    else if (mode == "well")
        command.Set("noTrouble", true);
    else
        throw std::runtime_error(Compose("expected well, slow, refuses or silent, not ", mode));

    if (!line.IsOver())
        command.Set("path", line.Word("a path"));
    if (mode != "well")
        command.Set("times", -1);  // for all requests from now on
    SendServerCommand(game, command);
}

// ---- Time

// Puts the game into the background, moves the clocks by this time and brings the game back, as on a phone.
void Later(ScriptGame& game, ScriptLine& line) {
    constexpr std::pair<std::string_view, int64_t> Units[] = {{"minute", Millis::Minute}, {"hour", Millis::Hour}, {"day", Millis::Day}};
    double amount = line.Number("a time");
    auto name = line.Word("minutes, hours or days");
    auto unit = std::find_if(std::begin(Units), std::end(Units), [&](auto& known) { return name.starts_with(known.first); });
    if (unit == std::end(Units))
        throw std::runtime_error(Compose("expected minutes, hours or days, not ", name));
    auto milliseconds = static_cast<int64_t>(amount * unit->second);

    Input::CancelAll();
    World::Get().onToBackground.Raise();
    game.Step();

    game.MoveClock(milliseconds);  // also moves the clock of the game's own server, which runs in the same process
    if (!game.Run.HasOwnServer()) {
        auto command = Json::Object();
        command.Set("moveClock", milliseconds);
        SendServerCommand(game, command);
    }

    World::Get().onFromBackground.Raise();
    game.Step();
}

void HandleCommand(ScriptGame& game, ScriptLine& line) {
    TestServices::HandleCommand(Json::Parse(line.Rest("JSON for the test store or the test videos")));
    game.Step();
}
}  // namespace

SCRIPT_STEP(reach, ReachLevel)
SCRIPT_STEP(give, Give)
SCRIPT_STEP(menu, ChooseInMenu)
SCRIPT_STEP(later, Later)
SCRIPT_STEP(server, ChangeServer)
SCRIPT_STEP(tell, HandleCommand)
