#pragma once

#include "App/RunOptions.h"
#include "Engine/Graphics/Window.h"
#include "Engine/Input/Key.h"
#include "Engine/Scene/World.h"

#include <chrono>
#include <memory>

class GameServer;

// One run of the program. Creates the window and the world (the scene tree), starts the local game server if the options name no other
// server, and runs the frame loop. Play() runs the game for a player; Step(), Draw() and the functions below them are for scripts and
// screenshots.
class GameRun {
public:
    explicit GameRun(const RunOptions& options);

    ~GameRun();

    void Play();  // runs the frame loop until the player leaves

    // Advances the game by one frame, as if this many seconds had passed. Doesn't draw the frame.
    void Step(float seconds);
    bool Draw();  // draws the current frame; returns false if it looks like the last one
    void Resize(int width, int height);
    const DrawList& Drawn() const { return _drawn; }
    void SaveScreenshot(const std::string& path);
    void PressKey(Key key);
    bool HasOwnServer() const { return _server != nullptr; }

private:
    void HandleEvents();
    void HandleEvent(const WindowEvent& event);
    void Close();
    void SleepWhileMinimized();
    void DetectSuspend();
    void SleepUntil(std::chrono::steady_clock::time_point end);
    void ShowTemplate(float seconds);
    void OpenEditor();
    bool StartsAsNewPlayer() const;
    void ChooseDataFolder();
    void LockDataFolder();
    void UseTrialFolder();
    void ChooseLanguage();
    void ShowAlreadyOpenMessage();
    void SetUpServer();

    RunOptions _options;
    std::unique_ptr<GameServer> _server;  // the local game server; null if another one is given
    World _world;
    Window _window;
    DrawList _drawn, _besideGame;
    bool _isOnlyInstance = true;  // true if no other game uses the player's folder
    bool _isOver = false;
    double _lastFrameTime = 0;  // DeviceClock::SecondsSinceStart of the last frame, see DetectSuspend
    std::chrono::steady_clock::time_point _closeQuestionTime;  // when the player was asked whether to close the game
    uint64_t _shownVersion = 0;    // VersionOfResources() when ShowTemplate last created the template
    float _secondsSinceCheck = 1;  // seconds since ShowTemplate last looked for changed files; high enough to do so in the first frame
};
