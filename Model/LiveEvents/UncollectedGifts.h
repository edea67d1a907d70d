#pragma once

#include "Records/Rewards/Reward.h"

// Gifts that the player has reached in an event but not collected yet. They are saved with the state of the event, because its settings
// aren't saved and don't come any more once it is over. The state derives from this record and lists both members, and the model updates
// `uncollected` with every save. `ApplyMessage` moves the gifts to the state of the next event, and the home screen gives them.
struct UncollectedGifts {
    Rewards uncollected;  // of this event
    Rewards lastSeasons;  // of earlier events, whose screens are gone

    void End();  // called when this event is over, too
    Rewards ClaimLastSeasons(RewardSource source);  // gives them; returns what the player has got, with chests unpacked
};
