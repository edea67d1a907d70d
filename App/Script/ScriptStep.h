#pragma once

#include <string_view>
#include <vector>

class ScriptGame;
class ScriptLine;

// A step enters itself at the end of its .cpp, and has its line in App/PlayScript.h:
//
//     SCRIPT_STEP(wait, [](ScriptGame& game, ScriptLine& line) { game.Wait(line.Number("seconds")); })
//
// It throws when it fails.
struct ScriptStep {
    std::string_view name;
    void (*play)(ScriptGame& game, ScriptLine& line) = nullptr;

    static bool Enter(const ScriptStep& step);
    static const ScriptStep& Find(std::string_view name);  // throws, and names those that there are
};

#define SCRIPT_STEP(name, ...) static const bool isScriptStep_##name = ScriptStep::Enter({#name, __VA_ARGS__});
