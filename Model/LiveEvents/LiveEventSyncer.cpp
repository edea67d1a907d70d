#include "Model/LiveEvents/LiveEventSyncer.h"

#include "Communication/RestService.h"
#include "Model/Payments/PaymentModel.h"
#include "Records/Login/LoginMessages.h"
#include "Settings/GeneralSettings.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"

#include <map>

static std::map<int, ILiveEvent& (*)()>& Entries() {
    static auto& entries = *new std::map<int, ILiveEvent& (*)()>;
    return entries;
}

bool ILiveEvent::Enter(int place, ILiveEvent& (*instance)()) { return Entries().emplace(place, instance).second; }

const std::vector<ILiveEvent*>& ILiveEvent::All() {
    static const auto events = [] {
        std::vector<ILiveEvent*> events;
        for (auto& [place, instance] : Entries())
            events.push_back(&instance());
        return events;
    }();
    return events;
}

// What was asked for the player before is none of this one's.
void LiveEventSyncer::Initialize(const LoginResponse&, UserData&) {
    StopRoutines();
    _lastTimeSync = 0;
    _hasServedEverybody = false;
}

// A last answer in the future means that the clock was set back since: nobody knows how old it is.
bool LiveEventSyncer::ShouldSync() const {
    auto age = DeviceClock::UtcNow() - _lastTimeSync;
    return age < 0 || age >= TimeUtil::ToMillisFromMin(GeneralSettings::Instance().liveEventsSyncIntervalMin);
}

void LiveEventSyncer::SyncIfNeeded(LiveEventSyncReason syncReason) {
    if (ShouldSync())
        StartRoutine(Sync(syncReason));
}

Routine LiveEventSyncer::Sync(LiveEventSyncReason syncReason) {
    // Events that are held lack their settings until the server has answered once; so a failed login's sync is made up for.
    bool asksForAll = IsForcedSync(syncReason) || !_hasServedEverybody;
    LiveEventSyncRequest request;
    std::vector<ILiveEvent*> scheduled;
    for (auto* event : ILiveEvent::All())
        Guard("asking an event", [&] {
            if (!asksForAll && !event->ShouldSync(syncReason))
                return;
            event->SetShouldSync(request);
            scheduled.push_back(event);
        });
    if (scheduled.empty() && GameTime::IsServerTimeInitialized()) {
        if (asksForAll)
            PaymentModel::Instance().OnSynced();
        co_return;
    }

    double start = DeviceClock::SecondsSinceStart();
    auto answer = co_await request.Send();
    if (!answer)
        co_return;
    _lastTimeSync = DeviceClock::UtcNow();
    LiveEventSyncResponse response{std::move(*answer)};
    for (auto* event : scheduled)
        Guard("an event's news", [&] { event->OnSyncResponse(response); });
    // Not before: the events compare with the time that they know.
    Guard("the server's clock", [&] {
        if (auto clock = response.Find<ServerClock>("serverClock"); clock && clock->currentTime > 0)
            GameTime::InitializeServerTime(clock->currentTime, DeviceClock::SecondsSinceStart() - start);
    });
    _hasServedEverybody |= asksForAll;
    PaymentModel::Instance().OnSynced();
}

MODEL(LiveEventSyncer, 21)
