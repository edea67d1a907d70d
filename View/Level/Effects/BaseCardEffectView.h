#pragma once

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "View/Level/Cards/CardViewRenderer.h"

// Draws one effect of a card, on that card. It changes nothing in the level: whenever it is told of something it looks at
// its effect and draws what it finds.
class BaseCardEffectView : public Component {
public:
    Ref<::CardViewRenderer> CardViewRenderer;
    BaseCardEffect* CardEffect = nullptr;

    virtual bool CanRevealCard() const { return true; }  // false: the card stays face down
    virtual void Attach(BaseCardEffect& effect, ::CardViewRenderer& card);
    void Reattach(::CardViewRenderer& card) { Attach(*CardEffect, card); }

    virtual void OnBeforeStartViewAction(BaseUserAction& action) {}
    virtual void OnAfterEndViewAction(BaseUserAction& action) {}
    virtual void OnFaceUp() {}
    virtual void OnFaceDown() {}
    virtual void OnStartFlyIn(float duration, float delay) {}
    virtual void OnEndFlyIn() {}
    virtual void OnRemove() { Object().Destroy(); }
};

// A cover that plays take off layer by layer.
class CoverCardEffectView : public BaseCardEffectView {
public:
    Ref<AtlasImage> freezeImage;  // none: nothing to draw

    void Attach(BaseCardEffect& effect, ::CardViewRenderer& card) override;
    void OnFaceUp() override;
    void OnFaceDown() override;
    void OnAfterEndViewAction(BaseUserAction&) override { UpdateView(); }

    virtual void OnPlay();  // a layer breaks
    virtual void OnUndo(BaseUndoAction& undo);
    void UpdateView();

protected:
    virtual void UpdateImage() = 0;
};
