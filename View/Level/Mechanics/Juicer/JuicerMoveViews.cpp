/*
 * Animates the delivery of a fruit to its target, as the view of a JuiceIngredientEffectAction.
 */
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Juicer/JuiceIngredientCardEffect.h"
#include "View/Level/Moves/DeliveryFlight.h"
#include "View/Level/Moves/MoveViews.h"

// The fruit gets larger for a moment on its way into the glass.
static Routine ShowFruit(JuiceIngredientEffectAction& move, LevelViewController& level) {
    DeliveryFlight flight(move, level);
    auto fruit = flight.Item;
    if (!fruit)
        co_return;
    auto scale = fruit->LocalScale();
    // Not awaited, so the fruit changes its size during the jump: the two times of 0.3 s add up to
    // its 0.6 s.
    TweenExtensions::DoFullScale(fruit, scale * 1.5f, scale, 0.3f, 0.3f);
    co_await TweenExtensions::DoDynamicJump(fruit, fruit->Position(), flight.Target->Entry(), 60, 1, 0.6f);
    co_await flight.Arrive();
}
MOVE_VIEW(JuiceIngredientEffectAction, ShowFruit)
