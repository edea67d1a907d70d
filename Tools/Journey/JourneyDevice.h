#pragma once

#include "Engine/Network/Http.h"
#include "Engine/Scene/World.h"
#include "Memory.h"
#include "Misfortune.h"
#include "Model/Save/SaveInfo.h"
#include "SmallDisk.h"

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct Reward;
struct UserData;

// A player's device with a server of its own. Everything happens on one thread, in an order of its own, and the clocks go only
// when somebody lets time pass. So whoever plays the same way finds the same.
class JourneyDevice final : NetworkStandIn {
public:
    static constexpr int64_t Begin = 1'798'934'400'000;  // Sunday, January 3, 2027: a day before everything on the calendar begins

    explicit JourneyDevice(uint64_t number, int64_t now = Begin);  // the number of several at a time
    ~JourneyDevice();

    std::vector<Memory*> Memories;
    Misfortune* BadLuck = nullptr;  // there is none: requests arrive at once, and the game goes on

    int64_t Now() const { return _begin + _ahead; }  // whatever its clock shows
    std::string DocumentAtServer(int64_t user);
    int64_t CountAtServer(std::string_view question, std::initializer_list<Json> values = {});
    int64_t GiveAtServer(int64_t user, const Reward& gift);  // its id; it waits there

    void LogIn();
    void SwitchOff();  // as if the system had ended the game
    // Lays this one away. The player, the server and the store are the same on all.
    void TakeUp(const std::string& device);
    void TidyUp();  // when the server has all: only the last page of each device is turned to again
    void FillDisk();   // until then
    void Frame();       // throws GameEnded
    void Settle();  // until the server has answered everything, or keeps silent
    void Wait(int64_t milliseconds);  // in the player's world; here it takes a frame

private:
    // A request on its way to the server, then its answer on the way back.
    struct Letter {
        const HttpRequest* request;
        Reply reply;
        Misfortune::Fate fate;
        double arrives = 0, due = 0;  // there, and back
        bool isAnswered = false;
        HttpAnswer answer;
    };

    void Carry(const HttpRequest& request, Reply reply) override;
    void Finish(double seconds) override;
    void Deliver(double until);
    void AskServer(double until);
    void AskServer(Letter& letter);
    void Step(float seconds);
    void Remember();
    void Kill();
    void End();
    void LetPass(int64_t milliseconds);

    // What was remembered when a document was saved, on whatever device.
    struct Page {
        std::string device;
        SessionMark mark;
        std::vector<std::shared_ptr<const void>> memories;
    };
    void TurnToPageOf(const UserData& document);
    void WriteEarlierSaves(const UserData& document);
    void Write(const UserData& document);
    void Write(const SessionMark& mark);

    std::string _folder;
    int64_t _begin;
    std::optional<GameServer> _server;  // the game's own: it ends and starts with it
    Database _database;  // the server's
    std::unique_ptr<World> _world;
    int64_t _ahead = 0;
    int64_t _clockError = 0;
    std::unique_ptr<SmallDisk> _disk;  // a full one
    std::vector<Page> _pages;
    std::deque<Letter> _letters;
};
