#pragma once

#include "Engine/Scene/World.h"
#include "Server/GameServer.h"

// A player's device with a server of its own, and a clock that can be moved.
class JourneyDevice {
public:
    explicit JourneyDevice(uint64_t number);  // of several at a time
    ~JourneyDevice();

    void LogIn();
    void SwitchOff();  // as if the system had ended the game
    void Frame();
    void Wait(int64_t milliseconds);  // in the player's world; here it takes a frame

private:
    std::string _folder;
    GameServer _server;
    World _world;
    int64_t _ahead = 0;
};
