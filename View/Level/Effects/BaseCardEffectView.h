#pragma once

#include "Engine/Images/AtlasImage.h"
#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "View/Level/Cards/CardViewRenderer.h"

// Base class for the views of card effects. A view never changes the level: it only reads the state of its effect after each change, and
// shows it. The template is named "UI/Level/CardEffects/", then the effect's type, then "CardEffectView".
class BaseCardEffectView : public Component {
public:
    Ref<::CardViewRenderer> CardViewRenderer;
    BaseCardEffect* CardEffect = nullptr;

    void Attach(BaseCardEffect& effect, ::CardViewRenderer& card);
    void Reattach(::CardViewRenderer& card) { Attach(*CardEffect, card); }

    // Shows the current state of the effect, with an animation if the state has changed (see TableViewRenderer::UpdateView). The first call
    // comes right after the view was attached to the card, and doesn't animate.
    virtual void UpdateView() = 0;

    virtual bool CanRevealCard() const { return true; }  // false: the card stays face down
    virtual bool HidesCard() const { return false; }  // true: the card can't be seen, so the table needs no space for it
    virtual void ExpandBounds(Rect& seen) const {}  // adds the places where the effect will put new cards to the visible area

    // ---- Events
    virtual void OnBeforeStartViewAction(BaseUserAction& action) {}
    virtual void OnAfterEndViewAction(BaseUserAction& action) {}
    virtual void OnFaceUp() {}
    virtual void OnFaceDown() {}
    virtual void OnStartFlyIn(float duration, float delay) {}
    virtual void OnEndFlyIn() {}
    virtual void OnShownBooster() {}  // the player is choosing a card for a booster or a power-up
    virtual void OnHideBooster() {}
    virtual void OnPropellerAttached() {}  // a copter takes the card away
    virtual void OnRemove() { Object().Destroy(); }

protected:
    virtual void OnAttached() {}  // called before the effect is first shown
};

// Base class for the view of an effect that covers the card with layers, such as ice. The player removes one layer after the other.
class CoverCardEffectView : public BaseCardEffectView {
public:
    Ref<AtlasImage> freezeImage;  // if it is empty, nothing is drawn

    void UpdateView() override;
    void OnFaceUp() override;
    void OnFaceDown() override;

    virtual void OnPlay();  // called when the player has removed a layer
    virtual void OnUndo(BaseUndoAction& undo) { UpdateView(); }

protected:
    virtual void UpdateImage() = 0;
};
