#include "View/Tooltips/TooltipPopup.h"

#include "Engine/Input/Input.h"
#include "Engine/Layout/PanelRectExtensions.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "View/Common/CanvasUtil.h"

COMPONENT(TooltipPopup, Component, verticalPadding, holder, Arrow)
COMPONENT(TooltipOverlay, Component)

namespace {
// The sprite of a tooltip contains the visible bubble and its shadow. FeltTop, FeltBottom and FeltSide are the margins around the bubble.
// The middle of the arrow lies ArrowOut outside the bubble.
constexpr float FeltTop = 8, FeltBottom = 40, FeltSide = 14, Corner = 40, ArrowOut = 12;

struct Side {
    AnchorPosition anchor;
    Vector2 away;     // direction from the target
    float felt;       // margin at the edge that faces the target
    float arrowTurn;  // in degrees; the arrow is drawn pointing down
};
const Side& SideAt(TooltipPosition position) {
    static constexpr Side sides[] = {{AnchorPosition::TopCenter, {0, 1}, FeltBottom, 0},
                                     {AnchorPosition::BottomCenter, {0, -1}, FeltTop, 180},
                                     {AnchorPosition::LeftCenter, {-1, 0}, FeltSide, 90},
                                     {AnchorPosition::RightCenter, {1, 0}, FeltSide, -90}};
    return sides[static_cast<size_t>(position)];
}
}  // namespace

void TooltipPopup::ShowInternal(const SceneObject& target, TooltipPosition position) {
    _target = Ref<const SceneObject>(target);
    _position = position;
    UpdatePosition();
    Object().SetLocalScale(0);
    Tween::Scale(Object(), 1, 0.15f).Delay(0.15f);
}

void TooltipPopup::OnLateUpdate() {
    if (_target)
        UpdatePosition();
    else
        Close();
}

void TooltipPopup::UpdatePosition() {
    // Change to the other side if there is too little room. Above the target the tooltip needs its whole
    // height. Below the target it needs half the sum of its width and height.
    auto side = _position;
    Vector2 size = holder->Size();
    float above = TutorialUtil::GetAnchorPosition(*_target, AnchorPosition::TopCenter).y;
    float below = TutorialUtil::GetAnchorPosition(*_target, AnchorPosition::BottomCenter).y;
    if (side == TooltipPosition::Bottom && below < (size.x + size.y) / 2)
        side = TooltipPosition::Top;
    else if (side == TooltipPosition::Top && above + size.y > World::Get().ScreenSize().y)
        side = TooltipPosition::Bottom;
    Place(side);
}

// Puts this object at the tip of the arrow, so that the tooltip grows out of its target. Then moves the visible part beside the target.
void TooltipPopup::Place(TooltipPosition position) {
    auto& side = SideAt(position);
    Vector2 size = holder->Size();
    Vector2 tip = TutorialUtil::GetAnchorPosition(*_target, side.anchor).Flat();
    Object().SetPosition({tip.x, tip.y, 0});

    float arrow = Arrow->Size().y;
    float length = arrow / 2 + ArrowOut;  // of the part of the arrow that is outside the bubble
    float half = side.away.x != 0 ? size.x / 2 : size.y / 2;
    Vector2 bubble = side.away * (length + half - side.felt);
    if (side.away.y != 0) {
        float width = World::Get().ScreenSize().x;
        float room = size.x / 2 + verticalPadding - FeltSide;
        bubble.x = std::clamp(tip.x, std::min(room, width / 2), std::max(width - room, width / 2)) - tip.x;
    }
    holder->SetLocalPosition({bubble.x, bubble.y, 0});

    // Near the edge of the screen, don't let the arrow reach the round corners of the bubble.
    float straight = size.x / 2 - FeltSide - Corner - Arrow->Size().x / 2;
    Vector2 at = side.away * (arrow / 2) - bubble;
    if (side.away.y != 0)
        at.x = std::clamp(at.x, -straight, straight);
    Arrow->SetLocalPosition({at.x, at.y, 0});
    Arrow->SetLocalDegrees({0, 0, side.arrowTurn});
}

// ---- TooltipOverlay

void TooltipOverlay::OnCreated() {
    ActorSingletonPersistent::OnCreated();
    constexpr int AbovePopups = 1080;
    Object().SetName("Tooltips");
    Object().SetAnchors({0, 0}, {1, 1});
    Object().SetSizeDelta({});
    CanvasUtil::AddCanvas(Object(), AbovePopups);
    _lastPress = Input::LastPressFrame();
}

// Closes the old tooltips first. A quick tap presses and releases within one frame, and would otherwise close the tooltip that it opens.
Ref<TooltipPopup> TooltipOverlay::Show(std::string_view path) {
    OnUpdate();
    return SceneObject::FromTemplate(path, Object())->Get<TooltipPopup>();
}

void TooltipOverlay::OnUpdate() {
    if (std::exchange(_lastPress, Input::LastPressFrame()) != Input::LastPressFrame())
        CloseAll(Input::LastPosition());
}

void TooltipOverlay::CloseAll(Vector2 touch) {
    for (auto& open : Object().FindAllInSubtree<TooltipPopup>())
        if (open->CloseOnInsideClick() || !open->holder->WorldRect().Contains(touch))  // a tooltip that hasn't grown yet contains no point
            open->Close();
}
