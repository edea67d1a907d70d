#include "View/Level/Mechanics/DirectionalScroll/DirectionalScrollViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/UserActions/BaseUserAction.h"
#include "Services/Audio/AudioManager.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/LevelViewController.h"

#include <algorithm>
#include <set>

COMPONENT(DirectionalScrollViewRenderer, TableViewRenderer, myPanelRect, raycastCanvasGroup, raycastImage, vacuumCleaner, flowImage)

// Makes the belt longer at its upper end, by as much as it can move in the whole level.
void DirectionalScrollViewRenderer::Initialize() {
    auto& settings = Data->SettingsInfo;
    float width = settings.RayCastSize.x / myPanelRect->Size().x;  // the vacuum cleaner and its air flow are as wide as the belt
    for (auto part : {vacuumCleaner, Ref<SceneObject>(flowImage->Object())}) {
        part->SetSize(part->Size() * width);
        part->SetAnchoredPosition(part->AnchoredPosition() * width);
    }
    myPanelRect->SetSize(settings.RayCastSize);
    myPanelRect->SetLocalPosition(Vector3(settings.RayCastPosition) - settings.position);
    myPanelRect->SetLocalRotation(Quaternion::Of(settings.RayCastRotation - settings.rotation));
    float furthest = Data->TargetCards.empty() ? 0 : Data->TargetCards.back().distance - Data->InitialDistance;
    raycastImage->Object().SetSize(settings.RayCastSize + Vector2{0, furthest});
    flowImage->SetAlpha(0);
}

Ref<SceneObject> DirectionalScrollViewRenderer::HintTarget() const {
    for (auto& rider : Data->TargetCards)
        if (rider.card->InTable())
            if (auto view = ViewController->GetCardViewRenderer(rider.card->Id))
                return view->Object();
    return {};
}

// ---- Opening

void DirectionalScrollViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    raycastCanvasGroup->alpha = 0;
    vacuumCleaner->SetLocalScale(0);
}

void DirectionalScrollViewRenderer::FlyIn(float) {
    _riders.Fill(*ViewController, *Data);
    TweenExtensions::DoGroupFade(raycastCanvasGroup, 1, 0.25f);
}

void DirectionalScrollViewRenderer::OnFinishedOpening() { TweenExtensions::DOFullScale(vacuumCleaner, {1.1f, 1.1f, 1}, 0.2f, 0.1f); }

// Returns an area that contains the end of the belt and all places where one of its cards can lie within reach. Leaves out the places where
// other cards still cover the card.
std::optional<Rect> DirectionalScrollViewRenderer::SeenRect() const {
    auto& table = Data->Controller.TableController;
    auto findAllAbove = [&](const TableElement& card) {
        std::set<int32_t> above;
        std::vector<const TableElement*> open{&card};
        while (!open.empty()) {
            auto* next = open.back();
            open.pop_back();
            for (int32_t id : next->GetSettings().BlockedBy)
                if (above.insert(id).second)
                    open.push_back(&table.GetElement(id));
        }
        return above;
    };
    auto end = Data->SettingsInfo.BottomPosition.Flat();
    auto half = Vector2{Data->SettingsInfo.RayCastSize.x, vacuumCleaner->Size().y} * 0.5f;
    Rect seen{end - half - Vector2{0, half.y}, end + half};
    for (auto& card : Data->TargetCards) {
        auto above = findAllAbove(*card.card);
        for (auto& first : Data->TargetCards) {
            auto place = card.card->GetPosition() - Data->DistanceTo(first);
            if (first.distance <= card.distance && !above.contains(first.card->Id) && DirectionalScroll::IsInReach(place))
                seen = Around(seen, {place.Flat() - CardUtil::RegularCardSize * 0.5f, place.Flat() + CardUtil::RegularCardSize * 0.5f});
        }
    }
    return seen;
}

// ---- Play

void DirectionalScrollViewRenderer::MoveToOriginalSiblingIndex() {
    TableViewRenderer::MoveToOriginalSiblingIndex();
    _riders.Restack();
}

void DirectionalScrollViewRenderer::OnCardSpawned(CardViewRenderer& card, BaseUserAction&) { _riders.Add(card); }

// Moves can ask the belt to wait (DelayScroll), if the cards must not move for a moment.
void DirectionalScrollViewRenderer::OnBeforeStartViewAction(BaseUserAction& action) {
    _delay = 0;
    for (auto* step : action.TopAction().Executed)
        _delay = std::max(_delay, step->DelayScroll);
}

void DirectionalScrollViewRenderer::UpdateView() {
    Look now{Data->CurrentNormalDistance(), Data->InTable()};
    auto before = std::exchange(_look, now);
    if (!before) {
        raycastImage->Object().SetAnchoredPosition({0, -now.ran});
        raycastCanvasGroup->alpha = now.isShown;
        vacuumCleaner->SetLocalScale(now.isShown);
        return;
    }
    if (now.isShown == before->isShown && now.ran == before->ran)
        return;
    StopRoutines();  // first, so that the new animation starts with a vacuum cleaner at rest
    if (now.isShown != before->isShown)
        Show(now.isShown);
    if (now.ran != before->ran)
        Run(now.isShown && now.ran > before->ran);
}

void DirectionalScrollViewRenderer::Show(bool isShown) {
    for (Trackable* part : {static_cast<Trackable*>(&*vacuumCleaner), static_cast<Trackable*>(&*raycastCanvasGroup)})
        Tween::KillAll(*part);
    Tween::Scale(vacuumCleaner, isShown, 0.25f);
    TweenExtensions::DoGroupFade(raycastCanvasGroup, isShown, 0.25f);
}

float DirectionalScrollViewRenderer::LongestRun() const { return AnimationSettings::Instance().maxDirectionalScrollDuration; }

void DirectionalScrollViewRenderer::Run(bool isRushing) {
    constexpr float ShortestRun = 0.4f;
    auto& strip = raycastImage->Object();
    float way = std::abs(strip.AnchoredPosition().y + _look->ran);
    float duration = std::max(ShortestRun, std::min(way / AnimationSettings::Instance().directionalScrollSpeed, LongestRun()));
    float delay = std::exchange(_delay, 0);
    _riders.SlideTo(-Data->CurrentDistance(), duration, delay);
    Tween::KillAll(strip);
    Tween::AnchoredMove(strip, {0, -_look->ran}, duration).Ease(Ease::OutSine).Delay(delay);
    if (isRushing)
        StartRoutine(Rush(delay, duration));
}

Routine DirectionalScrollViewRenderer::Rush(float delay, float duration) {
    Finally calm([this] {
        Tween::KillAll(*flowImage);
        TweenExtensions::DOSafeFade(flowImage, 0, 0.2f);
        Tween::KillAll(*vacuumCleaner);
        vacuumCleaner->SetLocalScale(1);
    });
    if (delay > 0)
        co_await Seconds(delay);
    AudioManager::Instance().PlaySfx("Level/vacuum_cleaner");
    TweenExtensions::DOSafeFade(flowImage, 1, 0.1f);
    Tween::ShakeScale(flowImage->Object(), {0, 0.02f, 0}, duration, {.swings = 4, .stray = 5, .fades = false});
    Tween::ShakeScale(vacuumCleaner, {0.1f, 0.15f, 0}, 0.2f, {.swings = 2, .stray = 95, .fades = false});
    co_await Seconds(duration);
}
