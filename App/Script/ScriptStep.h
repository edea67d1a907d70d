#pragma once

#include "Utility/Text/ScriptWord.h"

class ScriptGame;

// A step enters itself at the end of its .cpp, and has its line in App/PlayScript.h:
//
//     SCRIPT_STEP(wait, [](ScriptGame& game, ScriptLine& line) { game.Wait(line.Number("seconds")); })
//
// It throws when it fails.
using ScriptStep = ScriptWord<ScriptGame>;

#define SCRIPT_STEP(name, ...) static const bool isScriptStep_##name = ScriptStep::Enter(#name, __VA_ARGS__);
