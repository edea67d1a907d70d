#include "View/Level/Mechanics/Joker/DoubleJokerCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Cards/CardAnimations.h"

COMPONENT(DoubleJokerCardViewRenderer, TwoSidedCardViewRenderer, OnlyFaceUp)

void DoubleJokerCardViewRenderer::Initialize() {
    faceHolder->SetActive(false);
    PopulateEffects();
}

// From now on, the joker doesn't turn over when it flies to the waste and back.
void DoubleJokerCardViewRenderer::ShowFaceUpInStock() {
    OnlyFaceUp = true;
    TurnFaceUpInstant();
}

// Turns the joker over on its way to the waste, unless it already lies face up in the stock.
void DoubleJokerCardViewRenderer::MoveCardFromStockToWaste(Ref<SceneObject> target) {
    if (!OnlyFaceUp) {
        TwoSidedCardViewRenderer::MoveCardFromStockToWaste(target);
        return;
    }
    Object().SetParent(target);
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, target->Position(), /*isReverse=*/false);
}

// For an undo: turns the joker over on its way back, unless it must lie face up in the stock.
void DoubleJokerCardViewRenderer::MoveCardFromWasteToStock(Vector3 position) {
    if (!OnlyFaceUp) {
        TwoSidedCardViewRenderer::MoveCardFromWasteToStock(position);
        return;
    }
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, position, /*isReverse=*/true);
}
