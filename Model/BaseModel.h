#pragma once

#include "Engine/Routines/Routine.h"

struct LevelFinishedArgs;
struct LoginResponse;
struct UserData;

// A part of the player's state. It reads the answer of each login, keeps its members of the one saved document, and hears
// of levels and of the app's comings and goings. Lives as long as the program, so `Initialize` comes again with each
// login; the list of all models is in Registry.cpp.
class Model : public RoutineOwner {
public:
    virtual void Initialize(const LoginResponse& loginResponse, UserData& data) {}
    virtual void OnStartLevel() {}
    virtual void OnLevelFinished(const LevelFinishedArgs& levelFinishedArgs) {}
    virtual void ScheduleNotifications() {}
    virtual void Subscribe() {}
    virtual void OnReturnFromBackground() {}
    virtual void SaveState();  // the whole document, at the end of this frame

protected:
    ~Model() = default;

    static UserData* FindData();  // null before a login has found or made the document
    static bool HasData() { return FindData() != nullptr; }
    static UserData& Data();  // throws then
};

template <class T>
class BaseModel : public Model {
public:
    static T& Instance() {
        static T& instance = *new T;
        return instance;
    }
};
