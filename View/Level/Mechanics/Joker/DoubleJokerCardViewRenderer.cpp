#include "View/Level/Mechanics/Joker/DoubleJokerCardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Cards/CardAnimations.h"

COMPONENT(DoubleJokerCardViewRenderer, TwoSidedCardViewRenderer, OnlyFaceUp)

void DoubleJokerCardViewRenderer::Initialize() {
    faceHolder->SetActive(false);
    PopulateEffects();
}

// From now on, the joker doesn't turn over when it flies to the waste and back.
void DoubleJokerCardViewRenderer::LieFaceUpInStock() {
    OnlyFaceUp = true;
    TurnFaceUpInstant();
}

void DoubleJokerCardViewRenderer::MoveCardFromStockToWaste(Ref<SceneObject> target) {
    if (!OnlyFaceUp)
        return TwoSidedCardViewRenderer::MoveCardFromStockToWaste(target);
    Object().SetParent(target);
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, target->Position(), false);
}

void DoubleJokerCardViewRenderer::MoveCardFromWasteToStock(Vector3 position) {
    if (!OnlyFaceUp)
        return TwoSidedCardViewRenderer::MoveCardFromWasteToStock(position);
    CardAnimations::MoveOneSidedCardFromStockToWasteAnimation(*this, position, true);
}
