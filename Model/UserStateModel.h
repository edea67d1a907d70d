#pragma once

#include "Engine/Routines/Routine.h"
#include "Utility/FunctionRef.h"

#include <memory>
#include <vector>

class Model;
struct LevelFinishedArgs;
struct LoginDeviceInfo;
struct LoginResponse;
struct UserData;

// Owns the player's document and the list of all models, and logs the player in.
class UserStateModel : public RoutineOwner {
public:
    static UserStateModel& Instance();
    ~UserStateModel();

    std::unique_ptr<UserData> Data;  // null until a login has found or made it
    int64_t SettingsVersion = -1;    // of the downloaded levels

    // Ends when the player is in, however long the network takes. Comes again after a change of the account.
    Routine TryLogin();

    void OnStartLevel();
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

    std::vector<Model*> _allModels;
    bool _initialized = false;
};
