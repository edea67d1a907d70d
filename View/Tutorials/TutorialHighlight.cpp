#include "View/Tutorials/TutorialHighlight.h"

#include "Engine/Frame/Time.h"
#include "Engine/Input/Input.h"
#include "Engine/Lists/ScrollRect.h"
#include "Engine/Scene/DrawOrder.h"
#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Words.h"
#include "View/Common/CanvasUtil.h"
#include "View/Common/UIOverlap.h"
#include "View/Level/LevelViewController.h"
#include "View/Popup/Popup.h"
#include "View/Popup/PopupManager.h"

#include <algorithm>
#include <list>
#include <optional>

COMPONENT(TutorialHighlight, Component, canvasGroup, raycastImage, tutorialArrow, arrowImage, tutorialMessage, messageLabel)

// ---- TutorialOverlay

void TutorialOverlay::OnCreated() {
    ActorSingletonPersistent::OnCreated();
    Object().SetName("Tutorials");
    Object().SetAnchors({0, 0}, {1, 1});
    Object().SetSizeDelta({});
    CanvasUtil::AddCanvasAndRaycaster(Object(), SortingOrder);
}

namespace {
// Shows an object in front of the dimmed overlay while this Lift exists. If the object had its own canvas, restores it afterwards.
class Lift {
public:
    explicit Lift(Ref<SceneObject> target) : _target(target) {
        if (auto canvas = target->Find<Canvas>())
            _before = Before{canvas->overrideSorting, canvas->sortingOrder};
        _hadRaycaster = static_cast<bool>(target->Find<Raycaster>());
        std::tie(_canvas, _raycaster) = CanvasUtil::AddCanvasAndRaycaster(*target, TutorialOverlay::SortingOrder + 1);
    }
    Lift(const Lift&) = delete;
    // Puts the object back behind the dimmed overlay. If it had no canvas of its own (`_before` is empty), removes the one that the
    // constructor has added.
    ~Lift() {
        if (!_target || !_canvas)
            return;
        if (!_hadRaycaster && _raycaster)
            _raycaster->Remove();
        if (!_before) {
            _canvas->Remove();
            return;
        }
        _canvas->overrideSorting = _before->overrideSorting;
        _canvas->sortingOrder = _before->sortingOrder;
    }

private:
    struct Before {
        bool overrideSorting;
        int sortingOrder;
    };
    Ref<SceneObject> _target;
    Ref<Canvas> _canvas;
    Ref<Raycaster> _raycaster;
    std::optional<Before> _before;
    bool _hadRaycaster = false;
};

bool IsBehindPopup(const SceneObject& target) {
    auto popup = PopupManager::Instance().TopPopup();
    return popup && !target.IsDescendantOf(popup->Object());
}

// Returns whether the target can be seen. If the target is in a list, it is enough to see the list: the hint scrolls to the target.
bool IsVisible(SceneObject& target) {
    auto list = target.FindInAncestors<ScrollRect>();
    return target.IsActive() && DrawOrder::IsVisible(list ? list->Object() : target);
}

// Returns the direction from a target to the arrow that is on this side of it.
Vector3 DirectionOf(AnchorPosition side) {
    switch (side) {
    case AnchorPosition::LeftCenter: return {-1, 0, 0};
    case AnchorPosition::RightCenter: return {1, 0, 0};
    case AnchorPosition::BottomLeft:
    case AnchorPosition::BottomCenter:
    case AnchorPosition::BottomRight: return {0, -1, 0};
    default: return {0, 1, 0};
    }
}
AnchorPosition SideInDirection(Vector3 away) {
    if (away.x != 0)
        return away.x < 0 ? AnchorPosition::LeftCenter : AnchorPosition::RightCenter;
    return away.y < 0 ? AnchorPosition::BottomCenter : AnchorPosition::TopCenter;
}
}  // namespace

// ---- TutorialHighlight

// A hint that ends with any tap ignores taps in its first moment, because the player hasn't read it yet.
std::function<bool()> TutorialHighlight::TapAnywhere() {
    constexpr double SecondsWithoutTaps = 0.4;
    // These seconds start with the first call, because another hint may be shown before.
    return [pressBefore = Input::LastPressFrame(), startTime = -1.0]() mutable {
        if (startTime < 0)
            startTime = Time::Now();
        if (Time::Now() < startTime + SecondsWithoutTaps)
            pressBefore = Input::LastPressFrame();
        return Input::LastPressFrame() != pressBefore;
    };
}

// Does what the open hint asks for: taps its target. Returns false if there is no hint that the player has to follow.
bool TutorialHighlight::Follow(bool alsoOptional) {
    for (auto& hint : TutorialOverlay::Instance().Object().FindAllInSubtree<TutorialHighlight>())
        if ((hint->_info.BlocksOtherTouches || alsoOptional) && hint->_info.Target) {
            Input::Tap(hint->_info.Target->WorldRect().Centre());
            return true;
        }
    return false;
}

// Points at a target until isOver() is true, for example until the player has tapped it. First waits until no other hint and no popup
// covers the target. Returns true if isOver() has ended the hint, even before it was shown. Returns false if the target can't be
// seen.
Answer<bool> TutorialHighlight::Show(TutorialInfo info, std::function<bool()> isOver) {
    auto& overlay = TutorialOverlay::Instance();
    constexpr double ArrivalSeconds = 1;  // the target may still be sliding in
    double arrivalDeadline = Time::Now() + ArrivalSeconds;
    co_await Until([&] {
        if (!info.Target)
            return true;
        bool isCovered = overlay.IsOpen() || IsBehindPopup(*info.Target);  // by another hint or by a popup
        if (isCovered) {
            arrivalDeadline = Time::Now() + ArrivalSeconds;
            return false;
        }
        return IsVisible(*info.Target) || Time::Now() > arrivalDeadline;
    });
    if (!info.Target)
        co_return false;
    if (isOver())
        co_return true;  // the hint isn't needed any more
    if (!IsVisible(*info.Target))
        co_return false;

    auto hint = SceneObject::FromTemplate("UI/Tutorial/TutorialOverlay", overlay.Object())->Get<TutorialHighlight>();
    Finally removeHint([hint] {
        if (hint)
            hint->Object().Destroy();
    });
    hint->Initialize(info);

    std::list<Lift> lifts;  // draw the target and related objects in front of the dimmed screen
    bool isScreenDimmed = info.BlocksOtherTouches || !info.Message.empty();
    if (isScreenDimmed) {
        lifts.emplace_back(info.Target);
        for (auto object : info.AlsoHighlighted)
            if (object)
                lifts.emplace_back(object);
    }

    bool hasEnded = false;
    co_await Until([&] {
        if (!hint || !info.Target)
            return true;
        hasEnded = isOver();
        return hasEnded || !IsVisible(*info.Target) || IsBehindPopup(*info.Target);
    });
    co_return hasEnded;
}

// Shows a hint that the player must read, until a tap anywhere. If a popup interrupts it, shows it again afterwards.
Answer<bool> TutorialHighlight::ShowUntilTap(TutorialInfo info) {
    while (true) {
        bool isRead = co_await Show(info, TapAnywhere());
        bool isInterrupted = !isRead && info.Target && IsBehindPopup(*info.Target);
        if (!isInterrupted)
            co_return isRead;
    }
}

// Shows the arrow, which bounces, and the text. Everything else is dimmed, unless there is only an arrow that the player may ignore.
void TutorialHighlight::Initialize(const TutorialInfo& info) {
    _info = info;
    bool isDimmed = info.BlocksOtherTouches || !info.Message.empty();
    raycastImage->Object().SetActive(isDimmed);
    raycastImage->takesTouches = info.BlocksOtherTouches;
    tutorialMessage->SetActive(!info.Message.empty());
    if (!info.Message.empty())
        messageLabel->SetText(StringExtensions::SwapPlaceholders(Words::Translate(info.Message), info.Parameters));
    Place();

    constexpr float BounceHeight = 40;
    auto bounce = Tween::Sequence().On(*arrowImage);
    bounce.Append(Tween::LocalMove(arrowImage, {0, BounceHeight, 0}, 0.4f)).AppendInterval(0.4f);
    bounce.Append(Tween::LocalMove(arrowImage, {}, 0.4f).Ease(Ease::OutQuart)).AppendInterval(0.2f);
    bounce.Loop(-1);

    canvasGroup->alpha = 0;
    TweenExtensions::DoGroupFade(canvasGroup, 1, 0.4f);
}

// Puts arrow and text beside the target, on its other side if there is no room. This happens in every frame, because the target may move.
void TutorialHighlight::Place() {
    if (!_info.Target)
        return;

    auto screen = World::Get().SafeArea();
    bool isFirstCallOrNewScreenSize = _screen != screen;
    if (isFirstCallOrNewScreenSize) {
        _screen = screen;
        _direction = DirectionOf(_info.AnchorPosition);  // from the target to the text
        _lastPress = Input::LastPressFrame();  // place the hint again, even if the screen was touched before
    }
    // In a level, the hint follows its target only until a finger touches the screen. After that it stays in its place, so that the player
    // can go on reading.
    bool wasTouched = Input::LastPressFrame() != _lastPress;
    if (wasTouched && _info.Target->FindInAncestors<LevelViewController>())
        return;

    constexpr float ScrollSpeed = 2000;  // units a second
    if (auto list = _info.Target->FindInAncestors<ScrollRect>())
        list->Reveal(_info.Target, ScrollSpeed);  // also after the player has scrolled it away

    float arrowLength = tutorialArrow->Size().y;
    Vector2 messageSize = tutorialMessage->IsActiveSelf() ? tutorialMessage->Size() : Vector2{};
    // The length doesn't include the gap between arrow and text, so that hints also fit into narrow places.
    float length = arrowLength + (_direction.x != 0 ? messageSize.x : messageSize.y);
    auto tipAt = [this](Vector3 away) { return TutorialUtil::GetAnchorPosition(*_info.Target, SideInDirection(away)); };
    auto hasRoom = [&](Vector3 away) { return screen.Contains((tipAt(away) + away * length).Flat()); };
    if (!hasRoom(_direction) && hasRoom(_direction * -1))
        _direction = _direction * -1;

    auto arrowTip = tipAt(_direction);
    PlaceArrow(arrowTip);
    if (messageSize.y > 0)
        PlaceMessage(arrowTip);
}

// Lets the arrow point at the target with its tip. If the target is at the edge of the screen, moves the arrow sideways, so that all of it
// can be seen.
void TutorialHighlight::PlaceArrow(Vector3 tip) {
    float halfLength = tutorialArrow->Size().y / 2;
    auto centre = tip + _direction * halfLength;
    centre.x = std::clamp(centre.x, _screen.min.x + halfLength, _screen.max.x - halfLength);
    tutorialArrow->SetPosition(centre);

    float degrees = _direction.y < 0 ? 180.0f : 0.0f;  // the picture of the arrow points down
    if (_direction.x != 0)
        degrees = _direction.x * -90;
    tutorialArrow->SetLocalDegrees({0, 0, degrees});
}

// Puts the text behind the arrow, on the screen. If the text covers another object that the hint highlights, tries other places: first
// closer to the target, then further and further away.
void TutorialHighlight::PlaceMessage(Vector3 arrowTip) {
    constexpr float Gap = 60, Margin = 20, Step = 20;
    Vector2 size = tutorialMessage->Size();
    auto position = arrowTip + _direction * (tutorialArrow->Size().y + Gap + (_direction.x != 0 ? size.x : size.y) / 2);
    float left = _screen.min.x + Margin + size.x / 2, right = _screen.max.x - Margin - size.x / 2;
    float bottom = _screen.min.y + Margin + size.y / 2, top = _screen.max.y - Margin - size.y / 2;
    position.x = std::clamp(position.x, left, std::max(left, right));
    position.y = std::clamp(position.y, bottom, std::max(bottom, top));
    tutorialMessage->SetPosition(position);

    auto isCovered = [this](auto& object) { return object && UIOverlap::Overlaps(*object, *tutorialMessage); };
    auto nextPosition = position - _direction * (Gap + Step);  // first closer to the target, over the end of the arrow
    while (std::ranges::any_of(_info.AlsoHighlighted, isCovered)) {
        // In hints that highlight other objects, the text is above or below its target, and moves away from it. So only its far edge can
        // leave the screen.
        bool isOnScreen = _screen.Contains((nextPosition + _direction * (size.y / 2)).Flat());
        if (!isOnScreen) {
            tutorialMessage->SetPosition(position);  // there is no better place
            return;
        }
        tutorialMessage->SetPosition(nextPosition);
        nextPosition += _direction * Step;
    }
}
