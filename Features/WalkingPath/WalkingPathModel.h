#pragma once

#include "Features/WalkingPath/WalkingPathState.h"
#include "Model/BaseModel.h"
#include "Model/LiveEvents/LiveEvent.h"
#include "Utility/Event.h"

// A way over a pond, together with others. Each won level leads one stop further, and some fall into the water each time;
// whoever loses is out. Those who come to the end share the prize. What the others do is drawn here, so a run goes on without
// the server, which only hears how it has ended.
class WalkingPathModel final : public BaseModel<WalkingPathModel>, public ILiveEvent {
public:
    Event<> MarkShown{"the walking path's invitation was seen"};

    std::optional<WalkingPathState>& State() const { return Data<std::optional<WalkingPathState>>(); }
    bool HasEvent() const { return Settings() != nullptr; }  // there is one, or a run of the last one goes on
    bool IsUnlocked() const { return HasEvent() && LastLevelWon() >= Settings()->unlockLevel; }
    bool IsJoined() const;
    bool CanJoin() const;
    bool IsWaitingLastEntryToFinish() const;
    bool HasUpdate() const { return HasData() && State() && State()->HasUpdate; }
    int32_t TotalStages() const { return HasEvent() ? static_cast<int32_t>(Settings()->stages.size()) : 0; }

    bool CanForceShow() const;  // the invitation wasn't seen for some days
    void MarkAsShown();

    RunningRoutine Join();  // goes on if nobody awaits it
    void MoveToNextRound(bool win);
    void OnShown();  // the player sees the last round

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void PrepareLevel(LevelConfig& config) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;
    void OnForcedQuit() override;
    void OnReturnFromBackground() override;

    bool ShouldSync(LiveEventSyncReason reason) const override { return reason == LiveEventSyncReason::Login || !IsJoined(); }
    void OnSyncResponse(const LiveEventSyncResponse& response) override;

private:
    const WalkingPathSettings* Settings() const;
    bool IsRunning() const { return HasData() && State() && State()->Id != 0 && !State()->IsFinished(); }
    Routine AskForRun();
    void TakeRun(WalkingPath run);
    Routine Report() const;

    std::optional<WalkingPathSettings> _offer;  // by the server's last word
    bool _hasHeard = false;                     // since the login
    RunningRoutine _joining;
};
