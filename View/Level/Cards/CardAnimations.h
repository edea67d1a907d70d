#pragma once

#include "View/Level/Cards/CardViewRenderer.h"

// How cards fly between table, stock and waste. Each function starts a motion and hands it out, to be awaited or joined.
// Holders have scales of their own, so every flight also brings the card's own back to one.
class CardAnimations {
public:
    static Tween MoveCardFromTableToWasteAnimation(CardViewRenderer& card, Ref<SceneObject> newParent);

    // Straight there, pulled or carried.
    static Tween GlideToWaste(CardViewRenderer& card, Ref<SceneObject> waste, float duration);

    // A card without a back.
    static Tween MoveOneSidedCardFromStockToWasteAnimation(CardViewRenderer& card, Vector3 target, bool isReverse);
    // With a flip from its back to its front, or back again.
    static Tween MoveTwoSidedCardFromStockToWasteAnimation(CardViewRenderer& card, Vector3 target, Ref<SceneObject> front,
                                                           Ref<SceneObject> back, bool isReverse);

    // A new card on its way into a place of the row that may still move.
    static Tween MoveNewCardToStockAnimation(CardViewRenderer& card, Vector3 start, Ref<SceneObject> target, float duration);
    // Swings there in the given time, and then drops into its place from above.
    static Tween MoveNewCardFromStreakToStockAnimation(CardViewRenderer& card, Vector3 start, Ref<SceneObject> target, float duration);

    // A waste card that is used up against another one: it whirls there and then off the screen. And the same back again.
    static Tween ThrowAt(CardViewRenderer& card, Vector3 place);
    static Tween ThrowOff(CardViewRenderer& card, Ref<SceneObject> holder);
    static Tween BringBack(CardViewRenderer& card, Vector3 place, Ref<SceneObject> waste);
    static void LayOnWaste(CardViewRenderer& card);

    static Tween AnimateShadow(CardViewRenderer& card, float duration);
};
