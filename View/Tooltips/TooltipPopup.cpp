#include "View/Tooltips/TooltipPopup.h"

#include "Engine/Input/Input.h"
#include "Engine/Layout/PanelRectExtensions.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "View/Common/CanvasUtil.h"

COMPONENT(TooltipPopup, Component, verticalPadding, holder, Arrow)
COMPONENT(TooltipOverlay, Component)

namespace {
// The sprite of a tooltip is larger than the visible bubble, because it also contains the shadow. The margins are the distances between the
// edges of sprite and bubble. The middle of the arrow lies ArrowOut outside the bubble.
constexpr float TopMargin = 8, BottomMargin = 40, SideMargin = 14, Corner = 40, ArrowOut = 12;

struct Side {
    AnchorPosition anchor;
    Vector2 away;  // direction from the target
    float margin;  // at the edge that faces the target
    float arrowTurn;  // in degrees; the arrow is drawn pointing down
};
const Side& SideAt(TooltipPosition position) {
    static constexpr Side sides[] = {{AnchorPosition::TopCenter, {0, 1}, BottomMargin, 0},
                                     {AnchorPosition::BottomCenter, {0, -1}, TopMargin, 180},
                                     {AnchorPosition::LeftCenter, {-1, 0}, SideMargin, 90},
                                     {AnchorPosition::RightCenter, {1, 0}, SideMargin, -90}};
    return sides[static_cast<size_t>(position)];
}
}  // namespace

// Lets the tooltip grow out of its target.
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

// Puts the tooltip beside its target. If there is too little room above the target, puts it below, and the other way round.
void TooltipPopup::UpdatePosition() {
    auto side = _position;
    Vector2 size = holder->Size();
    float above = TutorialUtil::GetAnchorPosition(*_target, AnchorPosition::TopCenter).y;
    float below = TutorialUtil::GetAnchorPosition(*_target, AnchorPosition::BottomCenter).y;

    // Tooltips are wider than high, so this is more than the height: it keeps them away from the lower edge of the screen.
    float neededBelow = (size.x + size.y) / 2;
    if (side == TooltipPosition::Bottom && below < neededBelow)
        side = TooltipPosition::Top;
    else if (side == TooltipPosition::Top && above + size.y > World::Get().ScreenSize().y)
        side = TooltipPosition::Bottom;

    Place(side);
}

// Puts the tooltip on one side of its target. Above and below the target, keeps it away from the sides of the screen. This object lies at
// the tip of the arrow, so that the tooltip grows out of its target; `holder` is the visible part.
void TooltipPopup::Place(TooltipPosition position) {
    auto& side = SideAt(position);
    Vector2 size = holder->Size();
    Vector2 tip = TutorialUtil::GetAnchorPosition(*_target, side.anchor).Flat();
    Object().SetPosition({tip.x, tip.y, 0});

    float arrowLength = Arrow->Size().y;
    float visibleArrowLength = arrowLength / 2 + ArrowOut;  // the arrow's middle lies ArrowOut outside the bubble, which hides the rest
    float halfSize = side.away.x != 0 ? size.x / 2 : size.y / 2;
    // The middle of the holder, seen from the tip. The bubble begins where the visible arrow ends. But the holder is larger than the
    // bubble: by side.margin towards the target, and by SideMargin at the left and right.
    Vector2 middle = side.away * (visibleArrowLength + halfSize - side.margin);
    if (side.away.y != 0) {
        float screenWidth = World::Get().ScreenSize().x;
        float distanceFromScreenSides = verticalPadding;  // despite its name
        float neededSpace = size.x / 2 - SideMargin + distanceFromScreenSides;  // on both sides of the middle
        float left = std::min(neededSpace, screenWidth / 2), right = std::max(screenWidth - neededSpace, screenWidth / 2);
        middle.x = std::clamp(tip.x, left, right) - tip.x;
    }
    holder->SetLocalPosition({middle.x, middle.y, 0});

    // Near the edge of the screen, don't let the arrow reach the round corners of the bubble.
    float maxArrowOffset = size.x / 2 - SideMargin - Corner - Arrow->Size().x / 2;
    Vector2 arrowPosition = side.away * (arrowLength / 2) - middle;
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

// A finger has touched the screen. Closes all tooltips, except those with buttons if the touch is inside.
void TooltipOverlay::CloseAll(Vector2 touch) {
    for (auto& tooltip : Object().FindAllInSubtree<TooltipPopup>()) {
        // A tooltip that hasn't grown yet contains no point.
        bool mustClose = tooltip->CloseOnInsideClick() || !tooltip->holder->WorldRect().Contains(touch);
        if (mustClose)
            tooltip->Close();
    }
}
