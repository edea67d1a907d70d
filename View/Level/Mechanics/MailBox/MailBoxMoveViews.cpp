#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/MailBox/MailBoxIngredientCardEffect.h"
#include "View/Level/Moves/DeliveryFlight.h"
#include "View/Level/Moves/MoveViews.h"

// The letter shrinks to fit into the slot of the mailbox.
static Routine ShowLetter(MailIngredientEffectAction& move, LevelViewController& level) {
    constexpr float UntilItsSealIsBroken = 0.6f;
    if (move.FromCoverCard)
        co_await Seconds(UntilItsSealIsBroken);
    if (move.IsTakenBack)
        co_return;
    DeliveryFlight flight(move, level);
    if (!flight.Thing)
        co_return;
    Tween::Scale(flight.Thing, flight.Thing->LocalScale() * 0.3f, 0.4f).Delay(0.1f);
    co_await TweenExtensions::DoDynamicJump(flight.Thing, flight.Thing->Position(), flight.Target->Entry(), 60, 1, 0.5f);
    co_await flight.Arrive();
}
MOVE_VIEW(MailIngredientEffectAction, ShowLetter)
