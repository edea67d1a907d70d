#pragma once

#include "Records/LiveEvents/LiveEventSync.h"

enum class LiveEventSyncReason : int32_t { ReturnFromTheBackground, TimePassed, Login, CollectionAvailable };

// An event whose state the server has. Its model enters itself at the end of its .cpp, with its place among the others; they
// are asked and served in this order:
//
//     LIVE_EVENT(PiggyBankModel, 22)
//
class ILiveEvent {
public:
    // Whether it wants to know more, now and then. At a login and when an album begins or ends, all are asked for.
    virtual bool ShouldSync(LiveEventSyncReason reason) const = 0;
    virtual void SetShouldSync(LiveEventSyncRequest& request) const = 0;  // sets its own flag
    virtual void OnSyncResponse(const LiveEventSyncResponse& response) = 0;

    static const std::vector<ILiveEvent*>& All();
    static bool Enter(int place, ILiveEvent& (*instance)());

protected:
    ~ILiveEvent() = default;
};

#define LIVE_EVENT(Class, place) \
    static const bool isLiveEvent##Class = ILiveEvent::Enter(place, []() -> ILiveEvent& { return Class::Instance(); });
