#pragma once

#include "Engine/Scene/SceneObject.h"
#include "GameMechanics/TableElements/TableElement.h"

#include <optional>

class BaseUserAction;
class CardViewRenderer;
class LevelViewController;

// Shows one thing of a level's table. The level screen drives all of them alike: it makes them, lets them fly in, and has
// them draw what is around every move that is shown. The view of an element that isn't a card derives from
// ElementViewRenderer; its template is "TableObjects/", the element's type and "ViewRenderer".
class TableViewRenderer : public Component {
public:
    Ref<LevelViewController> ViewController;  // none when a card is shown outside a level

    // The holder it belongs under when it isn't on its way.
    Ref<SceneObject> Owner() const { return _owner ? _owner : Object().Parent(); }
    void SetOwner(Ref<SceneObject> owner) { _owner = owner; }

    virtual TableElement* GetData() const = 0;  // none only outside a level
    virtual void SetData(TableElement& element) = 0;
    virtual CardViewRenderer* AsCardView() { return nullptr; }

    virtual void Initialize() = 0;  // once, before it is first drawn
    // Draws its element as it is now, or lets it change into that. It may be called at any time, and often when nothing has
    // changed; but not while a move brings the element to its new look itself (see BaseUserAction::IsShowing).
    virtual void UpdateView() = 0;

    // ---- the opening
    virtual void PrepareForOpening() { ResetToOriginalTransform(); }
    virtual void FlyIn(float delay) {}
    virtual void OnFinishedOpening() {}
    void ResetToOriginalTransform();
    virtual Ref<SceneObject> HintTarget() const { return Object(); }  // where a hint about it points
    // What it takes up of the table, in its units: all of that fits on the screen. None while it isn't seen.
    virtual std::optional<Rect> SeenRect() const;
    static Rect Around(const Rect& one, const Rect& other);

    // ---- the face of a card
    virtual bool CanReveal() const { return !GetData()->IgnoreViewUpdates; }
    virtual void TurnFaceUp(float duration, float delay) {}
    virtual void TurnFaceDown(float duration, float delay) {}
    virtual void TurnFaceUpInstant() {}
    virtual void TurnFaceDownInstant() { TurnFaceDown(0, 0); }
    virtual void OnMissedPlay() {}  // it could have been played when the player drew

    // ---- what lies above what
    virtual void OnTableSiblingIndexChanged() {}
    virtual void MoveToOriginalSiblingIndex();
    static bool CompareBySiblingIndex(const TableViewRenderer& a, const TableViewRenderer& b) {
        return a.GetData()->CardIndex < b.GetData()->CardIndex;
    }

    // ---- what happens
    virtual void OnCardSpawned(CardViewRenderer& card, BaseUserAction& owner) {}
    virtual void OnBeforeStartViewAction(BaseUserAction& action) {}
    virtual void OnAfterEndViewAction(BaseUserAction& action) {}
    virtual void OnFinishViewAction(BaseUserAction& action) {}  // with all that followed
    // The player is picking a card for a booster or a power-up: what hides cards steps aside.
    virtual void OnShownBoosterInfo() {}
    virtual void OnHideBoosterInfo() {}

private:
    Ref<SceneObject> _owner;
};

// The view of one class of elements.
template <class Element>
class ElementViewRenderer : public TableViewRenderer {
public:
    Element* Data = nullptr;

    Element* GetData() const final { return Data; }
    void SetData(TableElement& element) final { Data = &dynamic_cast<Element&>(element); }
};
