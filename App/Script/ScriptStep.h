#pragma once

#include "Utility/Text/ScriptWord.h"

class ScriptGame;

// A step of a script. Throws if it fails. Each step registers itself at the end of its .cpp and is described in App/PlayScript.h:
//
//     SCRIPT_STEP(wait, [](ScriptGame& game, ScriptLine& line) { game.Wait(line.Number("seconds")); })
using ScriptStep = ScriptWord<ScriptGame>;

#define SCRIPT_STEP(name, ...) static const bool isScriptStep_##name = ScriptStep::Register(#name, __VA_ARGS__);
