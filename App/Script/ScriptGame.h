#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Utility/FunctionRef.h"
#include "Utility/Vector.h"

#include <string>

class GameRun;

// The running game, for script steps. Advances it in frames that take no real time, and finds and taps objects.
class ScriptGame {
public:
    static constexpr float Frame = 1 / 60.0f;

    explicit ScriptGame(GameRun& run) : Run(run) {}
    GameRun& Run;

    void Step(float seconds = Frame);
    void Wait(float seconds);
    // Advances the game until the condition is true. Throws an error that begins with `what` if more than this number of seconds has
    // passed, both in game time and in real time. Real time counts, too, because the game server needs it to answer.
    void WaitFor(float seconds, const std::string& what, FunctionRef<bool()> condition);
    void MoveClock(int64_t milliseconds);  // moves the clock of the game and its local server forward, without running frames

    void SaveScreenshot(const std::string& file);
    // Saves a picture each time this many seconds have passed: NAME_001.png and so on. An empty name stops saving pictures.
    void Film(const std::string& name, float secondsBetween = 0);

    static Ref<SceneObject> Find(const std::string& name);  // if several have this name, prefers one that isn't covered
    void Tap(Vector2 place);

private:
    std::string _film;
    float _secondsBetweenPictures = 0, _secondsSincePicture = 0;
    int _pictures = 0;
    int64_t _clockAhead = 0;
};
