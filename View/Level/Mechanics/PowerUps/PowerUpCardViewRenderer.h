#pragma once

#include "Engine/Images/AtlasImage.h"
#include "View/Level/Cards/CardViewRenderer.h"

// View of a power-up in the stock or on the waste. The card has no back. While it waits for the player to choose a card, its picture moves.
class PowerUpCardViewRenderer : public CardViewRenderer {
public:
    Ref<AtlasImage> powerUpIcon, whirlImage;

    void Initialize() override {}
    void MoveCardFromStockToWaste(Ref<SceneObject> target) override;
    void MoveCardFromWasteToStock(Vector3 position) override;

    virtual void ShowPowerUpIcon();  // for an undo: shows the picture as it was before the power-up was used
    void HidePowerUpIcon() { powerUpIcon->Object().SetActive(false); }
    virtual void ShowWaiting(float seconds);  // how long the power-up has waited for the player; 0 if it doesn't wait

private:
    void OnUpdate() override;
    bool IsWaiting() const;

    float _secondsWaited = 0;
};
