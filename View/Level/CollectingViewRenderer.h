#pragma once

#include "Engine/Tweens/Tween.h"
#include "GameMechanics/TableElements/CollectingElement.h"
#include "View/Level/TableViewRenderer.h"

// View of an element that collects items from cards (CollectingElement). The element appears when the cards have been dealt, and disappears
// when it is full. An item that still flies to the element isn't shown in it yet: the item's animation calls OnFill() when it arrives.
class CollectingViewRenderer : public ElementViewRenderer<CollectingElement> {
public:
    void UpdateView() override;
    void PrepareForOpening() override;
    void OnFinishedOpening() override;
    std::optional<Rect> VisibleRect() const override;

    virtual void OnFill();  // an item has arrived
    Routine OnFull();
    virtual Ref<SceneObject> Entry() const = 0;  // where the items fly to

protected:
    virtual void ShowAmount(int amount, float duration) = 0;  // duration in seconds; 0: not animated
    void Shake(Ref<SceneObject> part, float duration, float degrees, float randomness);

private:
    struct State {
        int amount;
        bool isShown;
    };
    void PopIn();

    std::optional<State> _shownState;  // the state that the view shows, or that a running animation leads to
    Tween _shaking, _tilting;
};
