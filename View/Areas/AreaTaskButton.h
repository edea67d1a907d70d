#pragma once

#include "Engine/Text/Label.h"
#include "Settings/Areas/AreaSettings.h"
#include "View/Areas/AreaPropAnimationBase.h"
#include "View/Common/ButtonAl.h"

// A button over a piece of the room. It follows the piece, but stays inside its parent object, so that it is never covered by the bars.
class AreaTaskButton : public Component {
public:
    Event<int> clicked{"piece"};  // passes the task's id

    void FollowTask(int taskId, Ref<AreaPropAnimationBase> piece);

protected:
    virtual Vector3 GetButtonPosition(const AreaPropAnimationBase& piece) const = 0;

private:
    void OnLateUpdate() override { MoveToPiece(); }
    void MoveToPiece();
    void OnClick() { clicked.Raise(_taskId); }

    int _taskId = 0;
    Ref<AreaPropAnimationBase> _piece;
};

// The price over a piece. A tap buys the piece.
class AreaTaskCompleteButton : public AreaTaskButton {
public:
    Ref<Label> btnPrice;
    Ref<AtlasImage> tag;

    void Init(const OneAreaTaskSettings& task, bool isAffordable);

private:
    Vector3 GetButtonPosition(const AreaPropAnimationBase& piece) const override { return piece.GetMyTaskButtonPosition(); }
};
