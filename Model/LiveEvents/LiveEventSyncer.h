#pragma once

#include "Model/BaseModel.h"
#include "Model/LiveEvents/LiveEvent.h"

// Gets the state of the live events from the server, in one request for all events that need an update. Syncs at the login, and then when
// a level ends or the app returns from the background, but only some minutes after the last answer.
class LiveEventSyncer : public BaseModel<LiveEventSyncer> {
public:
    Routine Sync(LiveEventSyncReason syncReason);
    bool ShouldSync() const;  // returns whether the server's last answer is too old
    static bool IsForcedSync(LiveEventSyncReason syncReason) {
        return syncReason == LiveEventSyncReason::Login || syncReason == LiveEventSyncReason::CollectionAvailable;
    }
    void SyncIfNeeded(LiveEventSyncReason syncReason);
    // Repeats the sync when the next level ends or the player returns to the app, because an event couldn't use the last answer yet.
    void SyncAgainSoon() { _lastTimeSync = 0; }
    bool HasNotifiedAllEvents() const { return _hasNotifiedAllEvents; }  // true if all events have got an answer since the login
    int64_t LastAnswerTime() const { return _lastTimeSync; }  // time on the device's clock; 0 if a new sync is due now
    int64_t LastTryTime() const { return _lastTryTime; }  // time when the last request ended, with or without an answer

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnLevelFinished(const LevelFinishedArgs&) override { SyncIfNeeded(LiveEventSyncReason::TimePassed); }
    void OnReturnFromBackground() override { SyncIfNeeded(LiveEventSyncReason::ReturnFromTheBackground); }

private:
    int64_t _lastTimeSync = 0, _lastTryTime = 0;  // on the device's clock, in milliseconds since 1970
    bool _hasNotifiedAllEvents = false;
};
