#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "View/Level/Cards/CardViewRenderer.h"

// A card with a back and a face, of which one is seen. The other stands edge-on, so that a flip turns it into view.
class TwoSidedCardViewRenderer : public CardViewRenderer {
public:
    Ref<AtlasImage> cardBack;
    Ref<SceneObject> faceHolder;  // all that belongs to the face; effects hang below it
    Ref<CanvasGroup> canvasGroup;

    void TurnFaceUp(float duration, float delay) override;
    void TurnFaceDown(float duration, float delay) override;
    void TurnFaceUpInstant() override;
    void TurnFaceDownInstant() override;
    void StopMoving() override;
    void MoveCardFromStockToWaste(Ref<SceneObject> target) override;
    void MoveCardFromWasteToStock(Vector3 position) override;

    Ref<SceneObject> GetEffectViewHolder() override { return faceHolder; }
    void UpdateEventTriggerState(bool takesTaps) override;
    void SetCardBack(std::string_view spriteName) override { cardBack->SetSprite(spriteName); }
    void UpdateAlpha(float alpha) override { canvasGroup->alpha = alpha; }
    float SeenWidth() const override;
    void DoAlphaAnimation(float endValue, float duration, float initialValue, float delay) override;

    bool IsUp() const { return _isUp; }

protected:
    virtual void OnTurnedFaceUp() {}  // on the table, when the flip has ended
    bool ShouldIgnore() const { return Data && Data->IgnoreViewUpdates; }

private:
    void ShowSide(bool isUp);

    bool _isUp = false;
    Tween _flip;
};
