#pragma once

#include "Engine/Routines/Routine.h"
#include "Model/UserData.h"
#include "Utility/FunctionRef.h"

#include <memory>
#include <vector>

class Model;
struct LevelConfig;
struct LevelFinishedArgs;
struct LoginDeviceInfo;
struct LoginResponse;
struct LoginRun;

// Why a login isn't over yet.
enum class LoginTrouble : uint8_t {
    None,
    NoAnswer,      // of the server, and the player can't begin without
    DeviceClosed,  // it doesn't hand out the player's files
    GameMissing    // the device has lost the document, and the server sends none that can be read
};

// Owns the player's document and the list of all models, and logs the player in.
class UserStateModel : public RoutineOwner {
public:
    static UserStateModel& Instance();
    ~UserStateModel();

    std::unique_ptr<UserData>& Data = UserData::Current;
    int64_t SettingsVersion = -1;    // of the downloaded levels

    // Ends when the player is in, however long the network takes. Comes again after a change of the account.
    Routine TryLogin();
    LoginTrouble FindTrouble() const;  // that the player should hear of
    void TryAgain();                   // at once, because the player says so

    void OnStartLevel();
    void PrepareLevel(LevelConfig& config);
    void OnLevelFinished(const LevelFinishedArgs& levelFinishedArgs);
    void ScheduleNotifications();
    void OnReturnToBackground();  // from there, in fact
    void OverrideData(std::unique_ptr<UserData> userData);
    void Unload();

    void Initialize(const LoginResponse& loginResponse);  // the second half of a login
    void CheckIfLifeIsLost();                             // by a level that was killed while it was played

private:
    UserStateModel();
    void TellAll(std::string_view what, FunctionRef<void(Model&)> tell);
    Routine AskServer(LoginRun& run);
    Routine SyncEvents();
    Routine Pause(LoginTrouble trouble, double seconds);
    RunningRoutine RenewToken();
    Routine AskForToken();

    std::vector<Model*> _allModels;
    bool _initialized = false;
    LoginTrouble _trouble = LoginTrouble::None;
    double _patienceEnds = 0;  // 0: nobody waits
    bool _triesAgain = false;
    RunningRoutine _renewal, _sync;
    double _nextRenewal = 0;
};
