/*
 * Moves a wildcard between stock and waste with one shared animation, reversed for the way back;
 * the light starts only once the card has arrived, but stops as soon as the way back begins.
 */
#include "View/Level/Mechanics/Wildcard/WildCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Cards/CardAnimations.h"

COMPONENT(WildCardViewRenderer, CardViewRenderer, shiny)

void WildCardViewRenderer::MoveCardFromStockToWaste(Ref<SceneObject> target) {
    Object().SetParent(target);
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, target->Position(), /*isReverse=*/false)
        .OnComplete({*this, &WildCardViewRenderer::StartShiny});
}

void WildCardViewRenderer::MoveCardFromWasteToStock(Vector3 position) {
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, position, /*isReverse=*/true);
    StopShiny();
}
