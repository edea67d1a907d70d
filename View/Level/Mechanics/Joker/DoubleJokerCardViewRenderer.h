#pragma once

#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// A joker for all suits.
class DoubleJokerCardViewRenderer : public TwoSidedCardViewRenderer {
public:
    bool OnlyFaceUp = false;  // it came into the stock face up, so it flies to the waste and back without a flip

    void Initialize() override;
    void LieFaceUpInStock() override;
    void MoveCardFromStockToWaste(Ref<SceneObject> target) override;
    void MoveCardFromWasteToStock(Vector3 position) override;
};
