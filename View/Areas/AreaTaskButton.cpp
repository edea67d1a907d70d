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
    MoveToPiece();

    Object().SetLocalScale(0);
    TweenExtensions::DOFullScale(Object(), Vector3::All(1.1f), 0.2f, 0.1f);
}

// Keeps the button over its piece of furniture, also while the room moves.
void AreaTaskButton::MoveToPiece() {
    if (!_piece)
        return;

    auto& parent = *Object().Parent();
    auto position = parent.ToLocal(GetButtonPosition(*_piece));

    // Keep the whole button inside its parent.
    auto limits = parent.Rect();
    auto halfSize = Object().Size() / 2;
    position.x = std::max(limits.min.x + halfSize.x, std::min(position.x, limits.max.x - halfSize.x));
    position.y = std::max(limits.min.y + halfSize.y, std::min(position.y, limits.max.y - halfSize.y));

    Object().SetLocalPosition({position.x, position.y, 0});
}

void AreaTaskCompleteButton::Init(const OneAreaTaskSettings& task, bool isAffordable) {
    btnPrice->SetText(Compose(task.Price));
    tag->SetSprite(isAffordable ? "task_marker" : "task_marker_short");
}
