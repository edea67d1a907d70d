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
}

// Scales the pattern of the belt so that it fits a whole number of times into a step. Then the belt can jump back to its start after each
// step without a visible change.
void LuggageTrackViewRenderer::Initialize() {
    auto size = Data->SettingsInfo.Size;
    float step = Data->MovementIncrement(), scale = step / PatternSize.x / std::max(1.0f, std::round(step / PatternSize.x));
    myPanelRect->SetSize(size);
    strip->SetSize({(size.x + step) / scale + PatternSize.x, PatternSize.y});
    strip->SetLocalScale({scale, size.y / PatternSize.y, 1});
}

// ---- Opening

void LuggageTrackViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    Object().SetLocalScale(0);
}

void LuggageTrackViewRenderer::FlyIn(float) {
    _riders.Fill(*ViewController, *Data);
    EquipRiders();
    FadeRiders(0);
    _hoods = SceneObject::FromTemplate("TableObjects/LuggageTrackHoods", ViewController->levelTableViewController->AddLayer("Hoods"));
    _hoods->SetSize(myPanelRect->Size());
    _hoods->SetPosition(Object().Position());
    _hoods->SetRotation(Object().Rotation());
    for (auto& hood : _hoods->Children())
        hood->SetLocalScale(0);
    Show(true);
}

void LuggageTrackViewRenderer::EquipRiders() {
    for (auto& rider : _riders.Riders()) {
        if (rider.holder->Find<CanvasGroup>())
            continue;
        rider.holder->Add<CanvasGroup>();
        auto tunnel = rider.holder->Add<RectMask>();
        tunnel->window = myPanelRect;
        tunnel->padding.top = tunnel->padding.bottom = -1000;  // clips only at the two ends of the window
        tunnel->SetEnabled(false);
    }
}

std::optional<Rect> LuggageTrackViewRenderer::SeenRect() const {
    constexpr float Hood = 50;  // how far a hood extends beyond the belt
    auto& settings = Data->SettingsInfo;
    float sine = std::abs(std::sin(settings.RotationInRadians())), cosine = std::abs(std::cos(settings.RotationInRadians()));
    Vector2 size{settings.Size.x + 2 * Hood, settings.Size.y};
    Vector2 half = Vector2{size.x * cosine + size.y * sine, size.x * sine + size.y * cosine} * 0.5f;
    return Rect{settings.position.Flat() - half, settings.position.Flat() + half};
}

// ---- Play

void LuggageTrackViewRenderer::MoveToOriginalSiblingIndex() {
    TableViewRenderer::MoveToOriginalSiblingIndex();
    _riders.Restack();
}

void LuggageTrackViewRenderer::OnCardSpawned(CardViewRenderer& card, BaseUserAction&) {
    _riders.Add(card);
    EquipRiders();
}

void LuggageTrackViewRenderer::UpdateView() {
    Look now{Data->Steps(), Data->InTable()};
    auto before = std::exchange(_look, now);
    if (!before)
        return Object().SetLocalScale(now.isShown ? 1 : 0);
    if (now.isShown != before->isShown)
        Show(now.isShown);
    if (now.steps != before->steps)
        Slide(now.steps > before->steps);
    FadeRiders(0.2f);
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
    return view && view->Object().Parent() == rider.holder && (view->Object().LocalPosition() - rider.element->GetPosition()).Length() < 1;
}

void LuggageTrackViewRenderer::Slide(bool isForwards) {
    constexpr float Duration = 0.4f;
    float length = Data->SettingsInfo.RayCastSize.x, step = Data->MovementIncrement();
    for (auto& rider : _riders.Riders()) {
        auto& holder = rider.holder;
        auto end = Data->ShiftOf(*rider.element), way = end - holder->LocalPosition();
        // A card that leaves the belt at one end first moves on as far as the others, and then jumps to the other end.
        bool isRound = way.Length() > length / 2;
        auto tunnel = holder->Get<RectMask>();
        tunnel->SetEnabled(IsRiding(rider));
        auto arrive = [holder, end, tunnel] {
            holder->SetLocalPosition(end);
            tunnel->SetEnabled(false);
        };
        Tween::KillAll(*holder);
        Tween::LocalMove(holder, isRound ? end - way * (length / way.Length()) : end, Duration).OnComplete({*holder, arrive});
    }
    float pattern = PatternSize.x * strip->LocalScale().x, begun = std::fmod(strip->AnchoredPosition().x, pattern);
    Tween::KillAll(*strip);
    strip->SetAnchoredPosition({isForwards ? begun : begun - step, 0});
    Tween::AnchoredMove(strip, {isForwards ? -step : 0, 0}, Duration).OnComplete({*strip, [strip = strip] {
                                                                                      strip->SetAnchoredPosition({});
                                                                                  }});
}

// Cards outside the window don't react to taps, because the player means whatever else lies there. A card that has left the table counts as
// visible, because an undo may let it fly back.
void LuggageTrackViewRenderer::FadeRiders(float duration) {
    for (auto& rider : _riders.Riders()) {
        auto& element = *rider.element;
        auto group = rider.holder->Get<CanvasGroup>();
        bool isSeen = !element.InTable() || Data->IsInsideVisibleTrack(element);
        float alpha = isSeen ? 1 : !Data->IsPartiallyVisible(element) ? 0 : element.IsOpen() ? 0.8f : 1;
        group->blocksTouches = isSeen;
        Tween::KillAll(*group);
        if (!element.InTable() || duration == 0)
            group->alpha = alpha;
        else if (group->alpha != alpha)
            TweenExtensions::DoGroupFade(group, alpha, duration);
    }
}
