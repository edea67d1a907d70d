#pragma once

#include "Engine/Scene/SceneObject.h"
#include "GameMechanics/TableElements/TableElement.h"

class BaseUserAction;
class CardViewRenderer;
class LevelViewController;

// Shows one thing of a level's table. The level screen drives all of them alike: it makes them, lets them fly in, and
// tells them before and after every move that is shown.
class TableViewRenderer : public Component {
public:
    Ref<LevelViewController> ViewController;  // none when a card is shown outside a level

    // The holder it belongs under when it isn't on its way.
    Ref<SceneObject> Owner() const { return _owner ? _owner : Object().Parent(); }
    void SetOwner(Ref<SceneObject> owner) { _owner = owner; }

    virtual TableElement* GetData() const = 0;  // none only outside a level
    virtual CardViewRenderer* AsCardView() { return nullptr; }

    virtual void Initialize() = 0;  // draws it as its element is
    virtual void PrepareForOpening() { ResetToOriginalTransform(); }
    virtual void FlyIn(float delay) {}
    virtual void OnFinishedOpening() {}
    void ResetToOriginalTransform();

    virtual bool CanReveal() const { return !GetData()->IgnoreViewUpdates; }
    virtual void TurnFaceUp(float duration, float delay) {}
    virtual void TurnFaceDown(float duration, float delay) {}
    virtual void TurnFaceUpInstant() {}
    virtual void TurnFaceDownInstant() { TurnFaceDown(0, 0); }
    virtual void OnMissedPlay() {}  // it could have been played when the player drew

    virtual void OnTableSiblingIndexChanged() {}
    void MoveToOriginalSiblingIndex();
    static bool CompareBySiblingIndex(const TableViewRenderer& a, const TableViewRenderer& b) {
        return a.GetData()->CardIndex < b.GetData()->CardIndex;
    }

    virtual void OnCardSpawned(CardViewRenderer& card, BaseUserAction& owner) {}
    virtual void OnBeforeStartViewAction(BaseUserAction& action) {}
    virtual void OnAfterEndViewAction(BaseUserAction& action) {}
    virtual void OnFinishViewAction(BaseUserAction& action) {}  // with all that followed

private:
    Ref<SceneObject> _owner;
};
