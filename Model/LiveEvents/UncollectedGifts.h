#pragma once

#include "Records/Rewards/Reward.h"

// Gifts that the player has reached in an event but not collected yet. They are saved with the state of the event. The event's settings,
// which list all gifts, aren't saved, and the server no longer sends them once the event is over. The state derives from this record and
// lists both members, and the model updates `uncollected` with every save. `ApplyMessage` moves the gifts to the state of the next event,
// and the home screen gives them to the player.
struct UncollectedGifts {
    Rewards uncollected;  // of this event
    Rewards lastSeasons;  // of earlier events, which no screen shows any more

    void End();  // moves the gifts of this event to `lastSeasons`
    Rewards ClaimLastSeasons(RewardSource source);  // gives `lastSeasons` to the player; returns the rewards, with chests unpacked
};
