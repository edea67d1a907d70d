#pragma once

#include "Engine/Scene/SceneObject.h"
#include "GameMechanics/TableElements/TableElement.h"

#include <optional>

class BaseUserAction;
class CardViewRenderer;
class LevelViewController;

// Base class for the views of everything on a level's table. The level screen creates them, lets them fly in, and updates them before and
// after each move that it shows. For elements other than cards derive from ElementViewRenderer. The template is named "TableObjects/", then
// the element's type, then "ViewRenderer".
class TableViewRenderer : public Component {
public:
    Ref<LevelViewController> ViewController;  // empty if a card is shown outside a level

    // The parent of this view while it isn't flying.
    Ref<SceneObject> Owner() const { return _owner ? _owner : Object().Parent(); }
    void SetOwner(Ref<SceneObject> owner) { _owner = owner; }

    virtual TableElement* GetData() const = 0;  // null only outside a level
    virtual void SetData(TableElement& element) = 0;
    virtual CardViewRenderer* AsCardView() { return nullptr; }

    virtual void Initialize() = 0;  // called once, before the view is first drawn
    // Shows the current state of the element, with an animation if the state has changed. Can be called at any time, often without any
    // change. It isn't called while the view of a move animates this element itself (see BaseUserAction::IsAnimating).
    virtual void UpdateView() = 0;

    // ---- Opening
    virtual void PrepareForOpening() { ResetToOriginalTransform(); }
    virtual void FlyIn(float delay) {}
    virtual void OnFinishedOpening() {}
    void ResetToOriginalTransform();
    virtual Ref<SceneObject> HintTarget() const { return Object(); }  // what a hint about this element points at
    // Returns the part of the table that the element takes up, in the units of the table. The table is scaled so that all these parts fit
    // on the screen. Empty if the element can't be seen.
    virtual std::optional<Rect> VisibleRect() const;
    static Rect Around(const Rect& one, const Rect& other);

    // ---- The face of a card
    virtual bool CanReveal() const { return !GetData()->IgnoreViewUpdates; }
    virtual void TurnFaceUp(float duration, float delay) {}
    virtual void TurnFaceDown(float duration, float delay) {}
    virtual void TurnFaceUpInstant() {}
    virtual void TurnFaceDownInstant() { TurnFaceDown(0, 0); }
    virtual void OnMissedPlay() {}  // the player drew from the stock, but could have played this card

    // ---- Drawing order
    virtual void OnTableSiblingIndexChanged() {}
    virtual void MoveToOriginalSiblingIndex();
    static bool CompareBySiblingIndex(const TableViewRenderer& a, const TableViewRenderer& b) {
        return a.GetData()->CardIndex < b.GetData()->CardIndex;
    }

    // ---- Events
    virtual void OnCardSpawned(CardViewRenderer& card, BaseUserAction& owner) {}
    virtual void OnBeforeStartViewAction(BaseUserAction& action) {}
    virtual void OnAfterEndViewAction(BaseUserAction& action) {}
    virtual void OnFinishViewAction(BaseUserAction& action) {}  // the move and all its follow-ups have been shown
    // The player starts or stops choosing a card for a booster or a power-up. Views that cover cards are hidden meanwhile.
    virtual void OnShownBoosterInfo() {}
    virtual void OnHideBoosterInfo() {}

private:
    Ref<SceneObject> _owner;
};

// Base class for the views of one class of elements. Data is the element.
template <class Element>
class ElementViewRenderer : public TableViewRenderer {
public:
    Element* Data = nullptr;

    Element* GetData() const final { return Data; }
    void SetData(TableElement& element) final { Data = &dynamic_cast<Element&>(element); }
};
