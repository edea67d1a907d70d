#pragma once

#include "Engine/Images/AtlasImage.h"
#include "View/Level/Cards/CardViewRenderer.h"

// A power-up in the stock or on the waste. Its card has no back. As long as it waits for the player to pick a card,
// something moves in the sky behind its picture.
class PowerUpCardViewRenderer : public CardViewRenderer {
public:
    Ref<AtlasImage> powerUpIcon, whirlImage;

    void Initialize() override {}
    void MoveCardFromStockToWaste(Ref<SceneObject> target) override;
    void MoveCardFromWasteToStock(Vector3 position) override;

    virtual void ShowPowerUpIcon();  // as before it was used
    void HidePowerUpIcon() { powerUpIcon->Object().SetActive(false); }
    virtual void ShowWaiting(float seconds);  // so long; 0: it doesn't wait

private:
    void OnUpdate() override;
    bool IsWaiting() const;

    float _waited = 0;
};
