#include "View/Level/Mechanics/LuggageTrack/LuggageTrackViewRenderer.h"

#include "Engine/Images/RectMask.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Level/LevelViewController.h"

#include <cmath>

COMPONENT(LuggageTrackViewRenderer, TableViewRenderer, myPanelRect, strip)

namespace {
constexpr Vector2 PatternSize{60, 250};  // size of the pattern that the belt repeats
constexpr float SlideDuration = 0.4f;
}  // namespace

// A belt moves its cards in a circle, by a step with every move of the player. It is drawn as a strip with a repeated pattern. Scales the
// pattern so that it fits a whole number of times into a step. Then the strip can jump back to its start after each step without a visible
// change.
void LuggageTrackViewRenderer::Initialize() {
    auto size = Data->SettingsInfo.Size;
    float step = Data->MovementIncrement();
    float patternsPerStep = std::max(1.0f, std::round(step / PatternSize.x));
    float scale = step / PatternSize.x / patternsPerStep;
    myPanelRect->SetSize(size);
    strip->SetSize({(size.x + step) / scale + PatternSize.x, PatternSize.y});
    strip->SetLocalScale({scale, size.y / PatternSize.y, 1});
}

// ---- Opening

void LuggageTrackViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    Object().SetLocalScale(0);
}

// Puts the cards onto the belt, and a hood above each end of the window, where the cards appear and disappear.
void LuggageTrackViewRenderer::FlyIn(float) {
    _riders.Fill(*ViewController, *Data);
    AddMasksToRiders();
    ShowOnlyRidersInWindow(/*fadeDuration=*/0);

    auto layer = ViewController->levelTableViewController->AddLayer("Hoods");
    _hoods = SceneObject::FromTemplate("TableObjects/LuggageTrackHoods", layer);
    _hoods->SetSize(myPanelRect->Size());
    _hoods->SetPosition(Object().Position());
    _hoods->SetRotation(Object().Rotation());
    for (auto& hood : _hoods->Children())
        hood->SetLocalScale(0);
    Show(/*isShown=*/true);
}

// The belt is only visible in a window. Gives each card on it (a rider) a mask that clips the card at the ends of this window. Slide()
// enables the mask while the belt moves. The CanvasGroup lets ShowOnlyRidersInWindow() fade the card.
void LuggageTrackViewRenderer::AddMasksToRiders() {
    for (auto& rider : _riders.Riders()) {
        bool hasMask = static_cast<bool>(rider.holder->Find<CanvasGroup>());
        if (hasMask)
            continue;

        rider.holder->Add<CanvasGroup>();
        auto mask = rider.holder->Add<RectMask>();
        mask->window = myPanelRect;
        mask->padding.top = mask->padding.bottom = -1000;  // clips only at the two ends of the window
        mask->SetEnabled(false);
    }
}

// Returns a rectangle around the window, which may be rotated, and the hoods at its ends.
std::optional<Rect> LuggageTrackViewRenderer::VisibleRect() const {
    constexpr float HoodLength = 50;  // how far a hood extends beyond the belt
    auto& settings = Data->SettingsInfo;
    Vector2 size{settings.Size.x + 2 * HoodLength, settings.Size.y};

    float sine = std::abs(std::sin(settings.RotationInRadians()));
    float cosine = std::abs(std::cos(settings.RotationInRadians()));
    Vector2 rotatedSize{size.x * cosine + size.y * sine, size.x * sine + size.y * cosine};
    Vector2 halfSize = rotatedSize * 0.5f;
    return Rect{settings.position.Flat() - halfSize, settings.position.Flat() + halfSize};
}

// ---- Play

void LuggageTrackViewRenderer::MoveToOriginalSiblingIndex() {
    TableViewRenderer::MoveToOriginalSiblingIndex();
    _riders.RestoreDrawingOrder();
}

void LuggageTrackViewRenderer::OnCardSpawned(CardViewRenderer& card, BaseUserAction&) {
    _riders.Add(card);
    AddMasksToRiders();
}

// The belt moves by a step after each move of the player, and back for an undo. It disappears with its last card.
void LuggageTrackViewRenderer::UpdateView() {
    State now{Data->Steps(), Data->InTable()};
    auto previous = _shownState;
    _shownState = now;

    if (!previous) {  // the first call: no animation
        Object().SetLocalScale(now.isShown ? 1 : 0);
        return;
    }
    if (now.isShown != previous->isShown)
        Show(now.isShown);
    if (now.steps != previous->steps)
        Slide(now.steps > previous->steps);
    ShowOnlyRidersInWindow(/*fadeDuration=*/0.2f);
}

void LuggageTrackViewRenderer::Show(bool isShown) {
    auto parts = _hoods->Children();
    parts.push_back(Object());
    for (auto& part : parts) {
        Tween::KillAll(*part);
        Tween::Scale(part, isShown ? 1 : 0, 0.2f);
    }
}

// Returns false for a card that is flying back to the belt. It may come from any side, so the window must not clip it.
bool LuggageTrackViewRenderer::IsRiding(const RiderLayer::Rider& rider) const {
    auto view = ViewController->GetTableViewRenderer(rider.element->Id);
    if (!view || view->Object().Parent() != rider.holder)
        return false;
    float distance = (view->Object().LocalPosition() - rider.element->GetPosition()).Length();
    return distance < 1;
}

// Moves the belt and its cards by one step. A card that leaves the belt at one end first moves on as far as the others, and then jumps to
// the other end.
void LuggageTrackViewRenderer::Slide(bool isForwards) {
    float trackLength = Data->SettingsInfo.RayCastSize.x;
    for (auto& rider : _riders.Riders()) {
        auto& holder = rider.holder;
        auto end = Data->ShiftOf(*rider.element);
        auto movement = end - holder->LocalPosition();
        bool jumpsToOtherEnd = movement.Length() > trackLength / 2;
        auto target = end;
        if (jumpsToOtherEnd) {
            auto jumpAlongWholeTrack = movement * (trackLength / movement.Length());
            target = end - jumpAlongWholeTrack;  // one step further than now, so the card leaves the window
        }

        // Clip the card at the ends of the belt. But a card that an undo is just bringing back may come from any side.
        auto mask = holder->Get<RectMask>();
        mask->SetEnabled(IsRiding(rider));
        auto onArrived = [holder, end, mask] {
            holder->SetLocalPosition(end);
            mask->SetEnabled(false);
        };
        Tween::KillAll(*holder);
        Tween::LocalMove(holder, target, SlideDuration).OnComplete({*holder, onArrived});
    }
    SlideStrip(isForwards);
}

// Moves the strip, the picture of the belt, from 0 to -step, and then puts it back to 0, where it looks the same (see Initialize()).
// Backwards, moves it from -step to 0. If the strip is still moving, starts with the part of the pattern that is visible now.
void LuggageTrackViewRenderer::SlideStrip(bool isForwards) {
    float step = Data->MovementIncrement();
    float patternWidth = PatternSize.x * strip->LocalScale().x;
    float offset = std::fmod(strip->AnchoredPosition().x, patternWidth);
    auto resetStrip = [strip = strip] { strip->SetAnchoredPosition({}); };
    Tween::KillAll(*strip);
    strip->SetAnchoredPosition({isForwards ? offset : offset - step, 0});
    Tween::AnchoredMove(strip, {isForwards ? -step : 0, 0}, SlideDuration).OnComplete({*strip, resetStrip});
}

// Cards on the belt fade out when they leave the window, and fade in when they enter it. Outside the window they don't react to taps,
// because the player means whatever else lies there. A card that has left the table counts as visible, because an undo may let it fly back.
void LuggageTrackViewRenderer::ShowOnlyRidersInWindow(float fadeDuration) {
    for (auto& rider : _riders.Riders()) {
        auto& element = *rider.element;
        bool isVisible = !element.InTable() || Data->IsInsideVisibleTrack(element);
        float alpha = 1;
        if (!isVisible && !Data->IsPartiallyVisible(element))
            alpha = 0;
        else if (!isVisible && element.IsOpen())
            alpha = 0.8f;  // paler, because a card can't be played while most of it is outside

        auto group = rider.holder->Get<CanvasGroup>();
        group->blocksTouches = isVisible;
        Tween::KillAll(*group);
        if (!element.InTable() || fadeDuration == 0)
            group->alpha = alpha;
        else if (group->alpha != alpha)
            TweenExtensions::DoGroupFade(group, alpha, fadeDuration);
    }
}
