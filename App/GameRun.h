#pragma once

#include "App/RunOptions.h"
#include "Engine/Graphics/Window.h"
#include "Engine/Input/Key.h"
#include "Engine/Scene/World.h"

#include <chrono>
#include <memory>

class GameServer;

// One run of the program: the world, the window that shows it, and the clock that drives both.
class GameRun {
public:
    explicit GameRun(const RunOptions& options);

    ~GameRun();

    void Play();  // until the player leaves

    // A frame of this length, for whoever plays by script.
    void Step(float seconds);
    bool Draw();  // false: nothing new to see
    void Resize(int width, int height);
    const DrawList& Drawn() const { return _drawn; }
    void SaveScreenshot(const std::string& path);
    void PressKey(Key key);
    bool HasOwnServer() const { return _server != nullptr; }

private:
    void HandleEvents();
    void Close();  // as the player wishes
    void RestWhileAway();
    void NoticeSleep();
    void RestUntil(std::chrono::steady_clock::time_point end);  // or until something happens
    void ShowTemplate(float seconds);  // again whenever its file has changed
    void OpenEditor();
    void BecomeNewPlayer();
    void ChooseLanguage();  // the first of the player's that the game speaks
    void SayThatItIsOpen();
    void FindServer();

    RunOptions _options;
    std::unique_ptr<GameServer> _server;  // when no other is given
    World _world;
    Window _window;
    DrawList _drawn, _runsOn;
    bool _isAlone = true;  // in the player's folder
    bool _isOver = false;
    double _awakeAt = 0;  // DeviceClock::SecondsSinceStart of the last frame, see NoticeSleep
    std::chrono::steady_clock::time_point _asked;  // whether to close it
    uint64_t _shownVersion = 0;
    float _sinceCheck = 1;  // at once
};
