#pragma once

#include "Engine/Effects/DissolveEffect.h"
#include "Engine/Input/TouchHandler.h"
#include "Engine/Layout/LayoutElement.h"
#include "Engine/Tweens/Tween.h"
#include "GameMechanics/Cards/Card.h"
#include "View/Level/TableViewRenderer.h"

#include <map>

class BaseCardEffectView;

// Shows one card. It is made once and then travels: from the table or the stock to the waste, and back when a move is
// taken back. It carries the views of the card's effects.
class CardViewRenderer : public ElementViewRenderer<Card>, public TouchHandler {
public:
    Ref<SceneObject> rootHolderTransform;  // all that is drawn of the card: squashes scale it, flights scale the card
    Ref<DissolveEffect> dissolveEffect;  // on what covers a new face, if the card has such a thing
    bool FlyingToStock = false;  // a draw waits until it has landed

    CardViewRenderer* AsCardView() final { return this; }
    int Id() const { return Data ? Data->Id : 0; }

    // ---- life on the table
    void UpdateView() override;  // of its effects: the card itself is moved and turned by moves
    std::optional<Rect> SeenRect() const override;
    void PrepareForOpening() override {}  // the fly-in brings it to its place
    void FlyIn(float delay) override;
    bool CanReveal() const override;
    void OnMissedPlay() override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnAfterEndViewAction(BaseUserAction& action) override;
    void OnFinishViewAction(BaseUserAction& action) override;
    void OnShownBoosterInfo() override;
    void OnHideBoosterInfo() override;
    void OnPropellerAttached();  // a copter carries it away

    // ---- taps
    void EnableEventTrigger() { UpdateEventTriggerState(true); }
    void DisableEventTrigger() { UpdateEventTriggerState(false); }
    virtual void UpdateEventTriggerState(bool takesTaps) { _takesTaps = takesTaps; }
    bool TakesPresses() const override { return _takesTaps; }
    void OnClick(const Touch& touch) override;

    // ---- effects
    virtual Ref<SceneObject> GetEffectViewHolder() { return Object(); }
    void PopulateEffects();
    void AddEffect(BaseCardEffect& effect);  // one that can't be drawn is reported and left out
    void AddEffect(Ref<BaseCardEffectView> view, bool reattach);
    void FinishEffect(CardEffectType type);
    void RemoveEffectSilently(CardEffectType type) { MyEffects.erase(type); }
    void RemoveEffectSilentlyEqual(const BaseCardEffectView& view);
    Ref<BaseCardEffectView> GetEffectView(CardEffectType type) const;
    std::map<CardEffectType, Ref<BaseCardEffectView>> MyEffects;

    // ---- looks
    virtual void TriggerDataRefresh() {}  // draws rank and suit again
    virtual void SetCardBack(std::string_view spriteName) {}
    virtual void UpdateAlpha(float alpha);
    virtual float SeenWidth() const { return 1; }  // less while it turns over
    virtual void DoAlphaAnimation(float endValue, float duration, float initialValue, float delay);
    void ShowTurningToWildCardVfx(float duration);  // plain paper comes apart and lets the new face through

    // Turns one part away and the other one into view. Takes the delay and twice the duration.
    static Tween TurnCard(float duration, float delay, Ref<SceneObject> hidingPart, Ref<SceneObject> showingPart, Callback<> callback);

    // ---- ways
    virtual void StopMoving();  // lies as it is, flat and in its own shape
    virtual void LieFaceUpInStock() { TurnFaceUpInstant(); }
    virtual void MoveCardFromStockToWaste(Ref<SceneObject> target) {}
    virtual void MoveCardFromWasteToStock(Vector3 position) {}
    // Back to a place under another holder, turning on the way. Speed 0: as the settings say.
    Tween JumpCard(Ref<SceneObject> newParent, Vector3 targetPosition, Vector3 targetRotation, bool isLocalJump, bool hasJumpPower,
                   float speed = 0);
    void RotateCard(Vector3 targetPosition, Vector3 targetRotation, float duration);

    void Refuse();  // a tap that comes to nothing
    void ShakeCard(float duration, int vibrato, float randomness);
    void StopShaking();
    bool IsShaking() const { return Tween::IsAnyOn(ShakeId()); }

    void UpdatePileSiblingIndex();  // its place on the waste
    Ref<::LayoutElement> LayoutElement() const { return Object().Find<::LayoutElement>(); }
    void AssignLayoutElement();  // as wide as it is, for the row of the stock
    Ref<SceneObject> SquashTarget() const { return rootHolderTransform ? rootHolderTransform : Ref<SceneObject>(Object()); }

protected:
    void ShowEffectsOnFaceUp(bool shouldIgnore);
    void ShowEffectsOnFaceDown(bool shouldIgnore);

private:
    std::string ShakeId() const;
    template <class Call>
    void ForEachEffect(Call call);

    bool _takesTaps = true;
};
