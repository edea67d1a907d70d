#include "View/Areas/AreaTaskButton.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Log.h"

#include <algorithm>

COMPONENT(AreaTaskButton, Component, OnClick)
COMPONENT(AreaTaskCompleteButton, AreaTaskButton, btnPrice, tag)

void AreaTaskButton::FollowTask(int taskId, Ref<AreaPropAnimationBase> piece) {
    _taskId = taskId;
    _piece = piece;
    Follow();
    Object().SetLocalScale(0);
    TweenExtensions::DOFullScale(Object(), Vector3::All(1.1f), 0.2f, 0.1f);
}

void AreaTaskButton::Follow() {
    if (!_piece)
        return;
    auto& parent = *Object().Parent();
    auto place = parent.ToLocal(GetButtonPosition(*_piece));
    auto room = parent.Rect();
    auto half = Object().Size() / 2;
    place.x = std::max(room.min.x + half.x, std::min(place.x, room.max.x - half.x));
    place.y = std::max(room.min.y + half.y, std::min(place.y, room.max.y - half.y));
    Object().SetLocalPosition({place.x, place.y, 0});
}

void AreaTaskCompleteButton::Init(const OneAreaTaskSettings& task, bool isAffordable) {
    btnPrice->SetText(Compose(task.Price));
    tag->SetSprite(isAffordable ? "task_marker" : "task_marker_short");
}
