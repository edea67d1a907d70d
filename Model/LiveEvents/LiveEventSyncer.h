#pragma once

#include "Model/BaseModel.h"
#include "Model/LiveEvents/LiveEvent.h"

// Gets the state of the live events from the server, in one request for all that need it. Syncs at the login, and then when a level ends
// or the app returns from the background, but only some minutes after the last answer.
class LiveEventSyncer : public BaseModel<LiveEventSyncer> {
public:
    Routine Sync(LiveEventSyncReason syncReason);
    bool ShouldSync() const;  // whether the last answer is too old
    static bool IsForcedSync(LiveEventSyncReason syncReason) {
        return syncReason == LiveEventSyncReason::Login || syncReason == LiveEventSyncReason::CollectionAvailable;
    }
    void SyncIfNeeded(LiveEventSyncReason syncReason);
    // Makes the next level end or return to the app sync again, because an event couldn't use the last answer yet.
    void AskAgain() { _lastTimeSync = 0; }
    bool HasNotifiedAllEvents() const { return _hasNotifiedAllEvents; }  // since the login
    int64_t LastAnswer() const { return _lastTimeSync; }  // on the device's clock; 0 if a new sync is due in any case
    int64_t LastTry() const { return _lastTry; }  // when the last request ended, with or without an answer

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnLevelFinished(const LevelFinishedArgs&) override { SyncIfNeeded(LiveEventSyncReason::TimePassed); }
    void OnReturnFromBackground() override { SyncIfNeeded(LiveEventSyncReason::ReturnFromTheBackground); }

private:
    int64_t _lastTimeSync = 0, _lastTry = 0;  // on the device's clock, in milliseconds since 1970
    bool _hasNotifiedAllEvents = false;
};
