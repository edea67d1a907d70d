#pragma once

#include "Engine/Network/Http.h"
#include "Engine/Scene/World.h"
#include "FaultInjector.h"
#include "Model/Save/SaveInfo.h"
#include "PlayerHistory.h"
#include "SmallDisk.h"

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct Reward;
struct UserData;

// Simulates a player's device together with its game server. Everything runs on one thread, and the clocks only move when a caller lets
// time pass, so the same actions always have the same result.
class JourneyDevice final : FakeNetwork {
public:
    static constexpr int64_t Begin = 1'798'934'400'000;  // Sunday, January 3, 2027

    explicit JourneyDevice(uint64_t number, int64_t now = Begin);  // number: seed of all random numbers, and part of the folder's name
    ~JourneyDevice();

    // Records of the tools about the player. When the game continues from an older save or on another device, they are set back, too.
    std::vector<PlayerHistory*> Histories;
    FaultInjector* Faults = nullptr;  // null: no failures, so requests arrive at once and the game is never killed

    int64_t Now() const { return _startTime + _passedTime; }  // the real time, even if the device's clock is wrong
    std::string DocumentAtServer(int64_t user);
    int64_t CountAtServer(std::string_view question, std::initializer_list<Json> values = {});
    int64_t AddGiftAtServer(int64_t user, const Reward& gift);  // stores a gift for the player; returns its id

    void LogIn();
    void SwitchOff();  // ends the game; changes since the last frame aren't saved
    // Ends the game and continues on another device of the same player, such as "tablet". The server and the store stay the same.
    void SwitchToDevice(const std::string& device);
    void RemoveOldSnapshots();  // drops old copies of the histories; call it when the server has the latest save
    void FillDisk();   // the disk stays full until SwitchOff()
    void RunFrame();       // throws GameEnded if a fault kills the game
    void WaitForAnswers();  // runs frames until all requests are answered, 300 at most
    void Wait(int64_t milliseconds);  // moves the clocks by this time, but runs only one frame

private:
    // A request on its way to the server, then its answer on the way back.
    struct PendingRequest {
        const HttpRequest* request;
        Reply reply;
        FaultInjector::RequestFault fault;
        double reachesServerAt = 0, reachesGameAt = 0;  // times of the request and of its answer, in seconds
        bool isAnswered = false;
        HttpAnswer answer;
    };

    void HandleRequest(const HttpRequest& request, Reply reply) override;
    void Finish(double seconds) override;
    void DeliverRequestsAndAnswers(double until);
    void DeliverRequests(double until);
    void AnswerRequest(PendingRequest& pending);
    void Step(float seconds);
    void RecordSaves();
    void KillGame();
    void EndGame();
    void AdvanceTime(int64_t milliseconds);

    // Copies of all histories, made when a document was saved on any of the player's devices.
    struct Snapshot {
        std::string device;
        SessionMark mark;
        std::vector<std::shared_ptr<const void>> histories;
    };
    void RestoreHistoriesIfOlder(const UserData& document);
    Snapshot* FindSnapshotOf(const std::vector<SessionMark>& sessions);
    void AddSnapshotsOfSkippedSaves(const UserData& document);
    void AddSnapshot(const UserData& document);
    void AddSnapshot(const SessionMark& mark);

    std::string _folder;
    int64_t _startTime;  // of the simulation
    std::optional<GameServer> _server;  // the local server; restarts at each login
    Database _database;  // the server's database, for direct queries
    std::unique_ptr<World> _world;
    int64_t _passedTime = 0;  // since _startTime, in milliseconds
    int64_t _clockError = 0;  // milliseconds by which the device's clock is ahead of Now()
    std::unique_ptr<SmallDisk> _fullDisk;  // exists while the disk is full
    std::vector<Snapshot> _snapshots;
    std::deque<PendingRequest> _pendingRequests;
};
