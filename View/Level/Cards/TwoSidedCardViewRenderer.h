#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "View/Level/Cards/CardViewRenderer.h"

// Base class for cards with a back and a face, of which only one is visible.
class TwoSidedCardViewRenderer : public CardViewRenderer {
public:
    Ref<AtlasImage> cardBack;
    Ref<SceneObject> faceHolder;  // contains the whole face and the views of the card's effects
    Ref<CanvasGroup> canvasGroup;

    void TurnFaceUp(float duration, float delay) override;
    void TurnFaceDown(float duration, float delay) override;
    void TurnFaceUpInstant() override;
    void TurnFaceDownInstant() override;
    void StopMoving() override;
    void MoveCardFromStockToWaste(Ref<SceneObject> target) override;
    void MoveCardFromWasteToStock(Vector3 position) override;

    Ref<SceneObject> GetEffectViewHolder() override { return faceHolder; }
    void UpdateEventTriggerState(bool acceptsTaps) override;
    void SetCardBack(std::string_view spriteName) override { cardBack->SetSprite(spriteName); }
    void UpdateAlpha(float alpha) override { canvasGroup->alpha = alpha; }
    float VisibleWidth() const override;
    void DoAlphaAnimation(float endValue, float duration, float initialValue, float delay) override;

    bool IsUp() const { return _isUp; }

protected:
    virtual void OnTurnedFaceUp() {}  // called when the flip has ended, only for a card on the table
    bool IsAnimatedByMove() const { return Data && Data->IgnoreViewUpdates; }

private:
    void ShowSide(bool isUp);

    bool _isUp = false;
    Tween _flip;
};
