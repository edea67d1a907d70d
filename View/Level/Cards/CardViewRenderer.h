#pragma once

#include "Engine/Effects/DissolveEffect.h"
#include "Engine/Input/TouchHandler.h"
#include "Engine/Layout/LayoutElement.h"
#include "Engine/Tweens/Tween.h"
#include "GameMechanics/Cards/Card.h"
#include "View/Level/TableViewRenderer.h"

#include <map>

class BaseCardEffectView;

// View of a card. The same view moves from the table or the stock to the waste, and back for an undo. It also manages the views of the
// card's effects.
class CardViewRenderer : public ElementViewRenderer<Card>, public TouchHandler {
public:
    Ref<SceneObject> rootHolderTransform;  // contains everything that is drawn: a squash scales this holder, a flight scales the card
    Ref<DissolveEffect> dissolveEffect;  // dissolves the paper that covers the face of a new wildcard; empty for other cards
    bool FlyingToStock = false;  // true while the card flies into the stock; a draw is shown only after the card has landed

    CardViewRenderer* AsCardView() final { return this; }
    int Id() const { return Data ? Data->Id : 0; }

    // ---- On the table
    void UpdateView() override;  // updates the effects; the card itself is moved and turned by the views of moves
    std::optional<Rect> VisibleRect() const override;
    void PrepareForOpening() override {}  // FlyIn() brings the card to its place
    void FlyIn(float delay) override;
    bool CanReveal() const override;
    void OnMissedPlay() override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;
    void OnAfterEndViewAction(BaseUserAction& action) override;
    void OnFinishViewAction(BaseUserAction& action) override;
    void OnShownBoosterInfo() override;
    void OnHideBoosterInfo() override;
    void OnPropellerAttached();  // called when a copter takes the card away

    // ---- Taps
    void EnableEventTrigger() { UpdateEventTriggerState(true); }
    void DisableEventTrigger() { UpdateEventTriggerState(false); }
    virtual void UpdateEventTriggerState(bool acceptsTaps) { _acceptsTaps = acceptsTaps; }
    bool AcceptsPresses() const override { return _acceptsTaps; }
    void OnClick(const Touch& touch) override;

    // ---- Effects
    virtual Ref<SceneObject> GetEffectViewHolder() { return Object(); }
    void PopulateEffects();
    void AddEffect(BaseCardEffect& effect);  // an effect that can't be drawn is reported and left out
    void AddEffect(Ref<BaseCardEffectView> view, bool reattach);
    void FinishEffect(CardEffectType type);
    void RemoveEffectSilently(CardEffectType type) { MyEffects.erase(type); }
    void RemoveEffectSilentlyEqual(const BaseCardEffectView& view);
    Ref<BaseCardEffectView> GetEffectView(CardEffectType type) const;
    std::map<CardEffectType, Ref<BaseCardEffectView>> MyEffects;

    // ---- Looks
    virtual void TriggerDataRefresh() {}  // shows the current rank and suit
    virtual void SetCardBack(std::string_view spriteName) {}
    virtual void UpdateAlpha(float alpha);
    virtual float VisibleWidth() const { return 1; }  // visible share of the card's width: less than 1 while the card turns over
    virtual void DoAlphaAnimation(float endValue, float duration, float initialValue, float delay);
    void ShowTurningToWildCardVfx(float duration);  // shows the new face: the plain paper that covers it dissolves

    // Turns hidingPart away, then showingPart into view. Takes the delay and twice the duration, in seconds.
    static Tween TurnCard(float duration, float delay, Ref<SceneObject> hidingPart, Ref<SceneObject> showingPart, Callback<> callback);

    // ---- Movement
    virtual void StopMoving();  // ends flights and shaking, but not a turn on the spot; the card stays where it is, without tilt or squash
    virtual void ShowFaceUpInStock() { TurnFaceUpInstant(); }
    virtual void MoveCardFromStockToWaste(Ref<SceneObject> target) {}
    virtual void MoveCardFromWasteToStock(Vector3 position) {}
    // Moves the card to a position in another parent, and rotates it on the way. If the speed is 0, uses the one in AnimationSettings.
    Tween JumpCard(Ref<SceneObject> newParent, Vector3 targetPosition, Vector3 targetRotation, bool isLocalJump, bool hasJumpPower,
                   float speed = 0);
    void RotateCard(Vector3 targetPosition, Vector3 targetRotation, float duration);

    void Refuse();  // shakes the card, because a tap on it does nothing
    void ShakeCard(float duration, int vibrato, float randomness);
    void StopShaking();
    bool IsShaking() const { return Tween::ExistsFor(ShakeId()); }

    void UpdatePileSiblingIndex();  // sets the card's place in the drawing order of the waste
    Ref<::LayoutElement> LayoutElement() const { return Object().Find<::LayoutElement>(); }
    void AssignLayoutElement();  // sets the width that the card takes up in the row of the stock
    Ref<SceneObject> SquashTarget() const { return rootHolderTransform ? rootHolderTransform : Ref<SceneObject>(Object()); }

protected:
    void ShowEffectsOnFaceUp(bool shouldIgnore);
    void ShowEffectsOnFaceDown(bool shouldIgnore);

private:
    std::string ShakeId() const;
    template <class Call>
    void ForEachEffect(Call call);

    bool _acceptsTaps = true;
};
