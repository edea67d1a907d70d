#pragma once

#include "Engine/Effects/ShineEffect.h"
#include "View/Level/Cards/CardViewRenderer.h"

// View of a wildcard. It has no back. A light runs over it when it lands on the waste.
class WildCardViewRenderer : public CardViewRenderer {
public:
    Ref<ShineEffect> shiny;

    void Initialize() override { PopulateEffects(); }
    void MoveCardFromStockToWaste(Ref<SceneObject> target) override;
    void MoveCardFromWasteToStock(Vector3 position) override;

    void StartShiny() { shiny->Play(); }
    void StopShiny() { shiny->Stop(); }
};
