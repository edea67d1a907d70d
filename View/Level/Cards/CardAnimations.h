#pragma once

#include "View/Level/Cards/CardViewRenderer.h"

// Animations of cards that fly between table, stock and waste. Each function starts an animation and returns its tween, to be awaited or
// joined to others. Table, stock and waste have different scales, so each flight also brings the card's own scale back to 1.
class CardAnimations {
public:
    static Tween MoveCardFromTableToWasteAnimation(CardViewRenderer& card, Ref<SceneObject> newParent);

    // Moves the card in a straight line, for a card that is pulled or carried.
    static Tween GlideToWaste(CardViewRenderer& card, Ref<SceneObject> waste, float duration);

    // For a card without a back, so it isn't turned over.
    static Tween MoveOneSidedCardFromStockToWasteAnimation(CardViewRenderer& card, Vector3 target, bool isReverse);
    // Also flips the card from its back to its face. isReverse: from the face to the back.
    static Tween MoveTwoSidedCardFromStockToWasteAnimation(CardViewRenderer& card, Vector3 target, Ref<SceneObject> front,
                                                           Ref<SceneObject> back, bool isReverse);

    // For a new card. The target is a slot in the row of the stock, which may still move.
    static Tween MoveNewCardToStockAnimation(CardViewRenderer& card, Vector3 start, Ref<SceneObject> target, float duration);
    // Swings the card to a position above the target, which takes the given time, and then drops it onto the target.
    static Tween MoveNewCardFromStreakToStockAnimation(CardViewRenderer& card, Vector3 start, Ref<SceneObject> target, float duration);

    // For a card of the waste that is used up on a card of the table. ThrowAt() spins it to the card of the table, ThrowOff() then throws
    // it off the screen. For an undo, FlyBackToTable() returns it to the card of the table, and MoveToWaste() then to the waste.
    static Tween ThrowAt(CardViewRenderer& card, Vector3 target);
    static Tween ThrowOff(CardViewRenderer& card, Ref<SceneObject> holder);
    static Tween FlyBackToTable(CardViewRenderer& card, Vector3 target, Ref<SceneObject> waste);
    static void MoveToWaste(CardViewRenderer& card);

    static Tween AnimateShadow(CardViewRenderer& card, float duration);
};
