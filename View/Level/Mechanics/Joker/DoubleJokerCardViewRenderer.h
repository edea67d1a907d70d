#pragma once

#include "View/Level/Cards/TwoSidedCardViewRenderer.h"

// A joker for all suits.
class DoubleJokerCardViewRenderer : public TwoSidedCardViewRenderer {
public:
    bool OnlyFaceUp = false;  // the joker came into the stock face up, so it doesn't turn over on its way to the waste and back

    void Initialize() override;
    void ShowFaceUpInStock() override;
    void MoveCardFromStockToWaste(Ref<SceneObject> target) override;
    void MoveCardFromWasteToStock(Vector3 position) override;
};
