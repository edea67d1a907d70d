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

    float arrowLength = Arrow->Size().y;
    float visibleArrowLength = arrowLength / 2 + ArrowOut;  // of the part of the arrow that is outside the bubble
    float halfBubble = side.away.x != 0 ? size.x / 2 : size.y / 2;
    Vector2 bubble = side.away * (visibleArrowLength + halfBubble - side.felt);  // centre of the bubble, seen from the tip
    if (side.away.y != 0) {
        float screenWidth = World::Get().ScreenSize().x;
        float halfWidth = size.x / 2 + verticalPadding - FeltSide;
        float left = std::min(halfWidth, screenWidth / 2), right = std::max(screenWidth - halfWidth, screenWidth / 2);
        bubble.x = std::clamp(tip.x, left, right) - tip.x;
    }
    holder->SetLocalPosition({bubble.x, bubble.y, 0});

    // Near the edge of the screen, don't let the arrow reach the round corners of the bubble.
    float maxArrowOffset = size.x / 2 - FeltSide - Corner - Arrow->Size().x / 2;
    Vector2 arrowPosition = side.away * (arrowLength / 2) - bubble;
    if (side.away.y != 0)
        arrowPosition.x = std::clamp(arrowPosition.x, -maxArrowOffset, maxArrowOffset);
    Arrow->SetLocalPosition({arrowPosition.x, arrowPosition.y, 0});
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
    bool wasPressed = Input::LastPressFrame() != _lastPress;
    _lastPress = Input::LastPressFrame();
    if (wasPressed)
        CloseAll(Input::LastPosition());
}

void TooltipOverlay::CloseAll(Vector2 touch) {
    for (auto& tooltip : Object().FindAllInSubtree<TooltipPopup>()) {
        // A tooltip that hasn't grown yet contains no point.
        bool mustClose = tooltip->CloseOnInsideClick() || !tooltip->holder->WorldRect().Contains(touch);
        if (mustClose)
            tooltip->Close();
    }
}
