#include "View/Level/Mechanics/LuggageTrack/LuggageTrackViewRenderer.h"

#include "Engine/Images/RectMask.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Level/LevelViewController.h"

#include <cmath>

COMPONENT(LuggageTrackViewRenderer, TableViewRenderer, myPanelRect, strip)

namespace {
constexpr Vector2 PatternSize{60, 250};  // of the strip, which repeats it
}

// The strip's pattern fits into a step, so that after each it can begin anew.
void LuggageTrackViewRenderer::Initialize() {
    auto size = Data->SettingsInfo.Size;
    float step = Data->MovementIncrement(), scale = step / PatternSize.x / std::max(1.0f, std::round(step / PatternSize.x));
    myPanelRect->SetSize(size);
    strip->SetSize({(size.x + step) / scale + PatternSize.x, PatternSize.y});
    strip->SetLocalScale({scale, size.y / PatternSize.y, 1});
}

// ---- the opening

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
        tunnel->padding.top = tunnel->padding.bottom = -1000;  // only its ends cut
        tunnel->SetEnabled(false);
    }
}

std::optional<Rect> LuggageTrackViewRenderer::SeenRect() const {
    constexpr float Hood = 50;  // beyond the strip
    auto& settings = Data->SettingsInfo;
    float sine = std::abs(std::sin(settings.RotationInRadians())), cosine = std::abs(std::cos(settings.RotationInRadians()));
    Vector2 size{settings.Size.x + 2 * Hood, settings.Size.y};
    Vector2 half = Vector2{size.x * cosine + size.y * sine, size.x * sine + size.y * cosine} * 0.5f;
    return Rect{settings.position.Flat() - half, settings.position.Flat() + half};
}

// ---- play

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

// And not in the air, from where it may come back to any side.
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
        // What runs off the track goes on as far as the others, and is at the other end then.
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

// Those that can't be reached don't take the taps that are meant for what lies there. One that was played must be seen when it
// comes back.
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
