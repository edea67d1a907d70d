#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/MailBox/MailBoxIngredientCardEffect.h"
#include "View/Level/Moves/DeliveryFlight.h"
#include "View/Level/Moves/MoveViews.h"

// A letter flies from its card to the mailbox, and shrinks to fit into the slot. Usually the player has thrown a card of the waste pile at
// the letter to break its seal (FromCoverCard), which is shown first. But the letter also leaves if a copter takes its card.
static Routine ShowLetter(MailIngredientEffectAction& move, LevelViewController& level) {
    constexpr float SecondsUntilSealBreaks = 0.6f;
    if (move.FromCoverCard)
        co_await Seconds(SecondsUntilSealBreaks);
    if (move.IsUndone)
        co_return;

    DeliveryFlight flight(move, level);
    auto letter = flight.Item;
    if (!letter)
        co_return;
    Tween::Scale(letter, letter->LocalScale() * 0.3f, 0.4f).Delay(0.1f);
    co_await TweenExtensions::DoDynamicJump(letter, letter->Position(), flight.Target->Entry(), 60, 1, 0.5f);
    co_await flight.Arrive();
}
MOVE_VIEW(MailIngredientEffectAction, ShowLetter)
