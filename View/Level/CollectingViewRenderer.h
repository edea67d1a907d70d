#pragma once

#include "Engine/Tweens/Tween.h"
#include "GameMechanics/TableElements/CollectingElement.h"
#include "View/Level/TableViewRenderer.h"

// Shows something that collects what cards carry. It pops in once the cards lie, and out when it is full. What is still on its
// way hasn't arrived: a delivery says when it has.
class CollectingViewRenderer : public ElementViewRenderer<CollectingElement> {
public:
    void UpdateView() override;
    void PrepareForOpening() override;
    void OnFinishedOpening() override;
    std::optional<Rect> SeenRect() const override;

    virtual void OnFill();  // one more has arrived
    Routine OnFull();
    virtual Ref<SceneObject> Entry() const = 0;  // where things fly to

protected:
    virtual void ShowAmount(int amount, float duration) = 0;  // 0: at once
    void Shake(Ref<SceneObject> part, float duration, float degrees, float stray);

private:
    struct Look {
        int amount;
        bool isShown;
    };
    void PopIn();

    std::optional<Look> _look;  // what it has or is changing to
    Tween _shaking, _tilting;
};
