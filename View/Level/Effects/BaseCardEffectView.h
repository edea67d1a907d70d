#pragma once

#include "Engine/Images/AtlasImage.h"
#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "View/Level/Cards/CardViewRenderer.h"

// Draws one effect of a card, on that card. It changes nothing in the level: whenever something happens it looks at its
// effect and draws what it finds. Its template is "UI/Level/CardEffects/", the effect's type and "CardEffectView".
class BaseCardEffectView : public Component {
public:
    Ref<::CardViewRenderer> CardViewRenderer;
    BaseCardEffect* CardEffect = nullptr;

    void Attach(BaseCardEffect& effect, ::CardViewRenderer& card);
    void Reattach(::CardViewRenderer& card) { Attach(*CardEffect, card); }

    // Draws the effect as it is now, or lets it change into that (see TableViewRenderer::UpdateView). The first time, right
    // after it was attached, all is drawn at once.
    virtual void UpdateView() = 0;

    virtual bool CanRevealCard() const { return true; }  // false: the card stays face down
    virtual bool HidesCard() const { return false; }     // nothing is seen of it: the table needs no room for it
    virtual void AddRoom(Rect& seen) const {}              // where cards will lie that it brings

    // ---- what happens
    virtual void OnBeforeStartViewAction(BaseUserAction& action) {}
    virtual void OnAfterEndViewAction(BaseUserAction& action) {}
    virtual void OnFaceUp() {}
    virtual void OnFaceDown() {}
    virtual void OnStartFlyIn(float duration, float delay) {}
    virtual void OnEndFlyIn() {}
    virtual void OnShownBooster() {}  // the player is picking a card for a booster or a power-up
    virtual void OnHideBooster() {}
    virtual void OnPropellerAttached() {}  // a copter carries the card away
    virtual void OnRemove() { Object().Destroy(); }

protected:
    virtual void OnAttached() {}  // to an effect, before it is drawn
};

// A cover that plays take off layer by layer.
class CoverCardEffectView : public BaseCardEffectView {
public:
    Ref<AtlasImage> freezeImage;  // none: nothing to draw

    void UpdateView() override;
    void OnFaceUp() override;
    void OnFaceDown() override;

    virtual void OnPlay();  // a layer breaks
    virtual void OnUndo(BaseUndoAction& undo) { UpdateView(); }

protected:
    virtual void UpdateImage() = 0;
};
