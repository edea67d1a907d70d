#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Utility/FunctionRef.h"
#include "Utility/Vector.h"

#include <string>

class GameRun;

// The game as a script plays it: in frames that fly by.
class ScriptGame {
public:
    static constexpr float Frame = 1 / 60.0f;

    explicit ScriptGame(GameRun& run) : Run(run) {}
    GameRun& Run;

    void Step(float seconds = Frame);
    void Wait(float seconds);
    // The seconds are the game's, which pass in a moment, and then real ones: the game server needs its time too.
    void WaitFor(float seconds, const std::string& what, FunctionRef<bool()> condition);
    void MoveClock(int64_t milliseconds);  // the game's and its server's

    void Shoot(const std::string& file);
    // A picture each time, whatever the steps do: NAME_001.png and so on. Without a name there are no more.
    void Film(const std::string& name, float secondsBetween = 0);

    static Ref<SceneObject> Find(const std::string& name);  // of several, one that nothing covers
    void Tap(Vector2 place);

private:
    std::string _film;
    float _secondsBetween = 0, _sinceLast = 0;
    int _pictures = 0;
    int64_t _clockAhead = 0;
};
