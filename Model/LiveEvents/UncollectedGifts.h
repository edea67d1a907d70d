#pragma once

#include "Records/Rewards/Reward.h"

// Gifts of an event that were reached and that nobody has collected yet. What they are stands in the event's settings, which aren't
// saved and come no more once it is over. So its state derives from this and lists both members, and its model notes
// `uncollected` with every save. `TakeNews` hands them on to the next event, and home gives them.
struct UncollectedGifts {
    Rewards uncollected;  // of this event
    Rewards lastSeasons;  // of those before: they can no longer be collected anywhere else

    void End();  // this one is over, too
    Rewards ClaimLastSeasons(RewardSource source);  // what the player has got, chests unpacked
};
