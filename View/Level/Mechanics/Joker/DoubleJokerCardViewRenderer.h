#pragma once

#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// The jester of all suits.
class DoubleJokerCardViewRenderer : public TwoSidedCardViewRenderer {
public:
    bool OnlyFaceUp = false;  // travels as if it had no back: one that a helper has made

    void Initialize() override;
    void LieFaceUpInStock() override;
    void MoveCardFromStockToWaste(Ref<SceneObject> target) override;
    void MoveCardFromWasteToStock(Vector3 position) override;
};
