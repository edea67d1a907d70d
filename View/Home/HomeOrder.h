#pragma once

#include "View/Home/HomeStep.h"

// All that home shows by itself when the player arrives, in this order.
namespace HomeOrder {
// Before anything moves. Gifts of events that have ended are shown here and not after Album, because they may contain pieces for an album
// that ends in that phase.
enum class Arrival {
    ShowLastPond,
    ShowLastDreams,  // before InviteToDream: gifts that were left when the previous event ended
    InviteToDream,
    TellOfOtherDevice,
    ShowLastSeasonsGifts,
    WaitForKittyEventGifts,  // shows nothing yet: starts to wait for gifts, which may come at any time
    ShowLastGardensPots,
};
enum class Album {
    CheckCollection,
};
// Points that the level has brought fly to the icons of their events.
enum class Earnings {
    CheckSuperCopter,  // first, because the player may already start the next level while the points of the other steps fly
    ShowCardsMastery,
    ShowSolitaireCup,
    ShowStreakCup,
    ShowCookieRush,
    ShowCarRace,
    ShowHappyMealJars,
    ShowSeasonPass,
    ShowTeamBattle,
    ShowKittyEvent,
    ShowLeague,
    ShowLuckyGuessClovers,
    ShowBlackJackChips,
    ShowHiddenGardenGloves,
    FlyDream,
};
enum class Tutorials {
    ShowTasks,  // before ShowFirstPlay: the first star buys a piece for the room
    ShowFirstPlay,
    ShowNextPlay,
    ShowTrashCan,
    ShowBroom,
    ShowHappyJoker,
    ShowTeam,
    ShowPass,
    ShowLuckyMail,
    ShowLuckyGuess,
    ShowBlackJack,
    ShowFamily,
    ShowHiddenGarden,
    ShowBalloonHunt,
    ShowHappyMeal,
    ShowProfile,
    ShowAlbum,
};
// Offers and gifts, once the player is at home.
enum class Offers {
    OpenTreasuryOffer,
    OpenBalloonHunt,
    OpenRewardRoad,
    OpenDailyBonus,
    // Before the next two steps, because it counts how many of their popups can still open. For each of them, the special offer opens one
    // level later.
    OpenSpecialOffer,
    OpenThreeWayOffer,
    OpenOnePlusOneOffer,
    ShowPiggyBank,
    OpenMarket,
    InviteToPond,
    AskForRating,  // after all popups that open by themselves
    LeadBackToRoom,  // last: its hint stays until a tap, and no step waits for it
};
}  // namespace HomeOrder

// Registers a step, at the end of the feature's own .cpp:
//
//     HOME_STEP(Offers, OpenMarket)  // Routine OpenMarket(Ref<HomeScreenController> home, LevelOutcome outcome)
//
// The step decides itself whether it has anything to show. The next step begins when this one is over and the player is free again.
//
// During Arrival, Album and Earnings, taps are disabled until a step calls `home->WaitForPlayer()`. Only the Play button remembers an
// earlier tap. From Earnings on, a step has to call this function before it opens a popup. Offers and gifts use
// `home->OpenWhenPlayerIsFree` instead.
#define HOME_STEP(phase, routine) \
    static const bool isHomeStep##routine = HomeStepsOf(HomePhase::phase).Add(HomeOrder::phase::routine, routine);
