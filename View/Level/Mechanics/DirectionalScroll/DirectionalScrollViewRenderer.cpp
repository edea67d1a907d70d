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

// A belt moves its cards towards a vacuum cleaner at its lower end. The player sees the belt through a window (myPanelRect). The belt
// itself (raycastImage) is longer at its upper end, by as much as it can move in the whole level.
void DirectionalScrollViewRenderer::Initialize() {
    auto& settings = Data->SettingsInfo;
    float widthFactor = settings.RayCastSize.x / myPanelRect->Size().x;  // the vacuum cleaner and its air flow are as wide as the belt
    for (auto part : {vacuumCleaner, Ref<SceneObject>(flowImage->Object())}) {
        part->SetSize(part->Size() * widthFactor);
        part->SetAnchoredPosition(part->AnchoredPosition() * widthFactor);
    }
    flowImage->SetAlpha(0);

    // The RayCast settings say where the window lies on the table. Subtract the place of this object, which contains the window.
    myPanelRect->SetSize(settings.RayCastSize);
    myPanelRect->SetLocalPosition(Vector3(settings.RayCastPosition) - settings.position);
    myPanelRect->SetLocalRotation(Quaternion::Of(settings.RayCastRotation - settings.rotation));
    // In the end, the last card lies where the first one has begun (InitialDistance).
    float maxMovement = Data->TargetCards.empty() ? 0 : Data->TargetCards.back().distance - Data->InitialDistance;
    raycastImage->Object().SetSize(settings.RayCastSize + Vector2{0, maxMovement});  // its pivot is at its lower end
}

// Returns the card that is nearest to the end of the belt, so that a hint about the belt points at it.
Ref<SceneObject> DirectionalScrollViewRenderer::HintTarget() const {
    for (auto& rider : Data->TargetCards) {
        if (!rider.card->InTable())
            continue;
        if (auto view = ViewController->GetCardViewRenderer(rider.card->Id))
            return view->Object();
    }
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

// Returns the ids of all elements that cover this one, directly or through others.
static std::set<int32_t> FindAllAbove(const TableElement& element, const TableController& table) {
    std::set<int32_t> above;
    std::vector<const TableElement*> toSearch{&element};
    while (!toSearch.empty()) {
        auto* next = toSearch.back();
        toSearch.pop_back();

        for (int32_t id : next->GetSettings().BlockedBy) {
            bool isNew = above.insert(id).second;
            if (isNew)
                toSearch.push_back(&table.GetElement(id));
        }
    }
    return above;
}

// Returns an area that contains the end of the belt and all places where one of its cards can lie within reach. Leaves out a place
// where the card is still covered by the one at the end of the belt.
std::optional<Rect> DirectionalScrollViewRenderer::VisibleRect() const {
    auto end = Data->SettingsInfo.BottomPosition.Flat();
    auto halfEnd = Vector2{Data->SettingsInfo.RayCastSize.x, vacuumCleaner->Size().y} * 0.5f;
    Rect area{end - halfEnd - Vector2{0, halfEnd.y}, end + halfEnd};  // the vacuum cleaner extends below the end of the belt

    auto halfCard = CardUtil::RegularCardSize * 0.5f;
    for (auto& rider : Data->TargetCards) {
        auto above = FindAllAbove(*rider.card, Data->Controller.TableController);
        // The belt stops when a card reaches its end, and moves on when this card is played. So calculate where `rider` lies at each stop.
        for (auto& cardAtEnd : Data->TargetCards) {
            bool hasRiderLeft = cardAtEnd.distance > rider.distance;
            bool coversRider = above.contains(cardAtEnd.card->Id);
            if (hasRiderLeft || coversRider)
                continue;
            auto beltMovement = Data->DistanceTo(cardAtEnd);  // from the start of the level to this stop
            auto position = rider.card->GetPosition() - beltMovement;
            if (DirectionalScroll::IsInReach(position))
                area = Around(area, {position.Flat() - halfCard, position.Flat() + halfCard});
        }
    }
    return area;
}

// ---- Play

void DirectionalScrollViewRenderer::MoveToOriginalSiblingIndex() {
    TableViewRenderer::MoveToOriginalSiblingIndex();
    _riders.RestoreDrawingOrder();
}

void DirectionalScrollViewRenderer::OnCardSpawned(CardViewRenderer& card, BaseUserAction&) { _riders.Add(card); }

// Moves can ask the belt to wait (DelayScroll), if the cards must not move for a moment.
void DirectionalScrollViewRenderer::OnBeforeStartViewAction(BaseUserAction& action) {
    _delay = 0;
    for (auto* step : action.TopAction().Executed)
        _delay = std::max(_delay, step->DelayScroll);
}

// When the first card on the belt has left, the belt moves until the next card lies at its end, where a vacuum cleaner seems to pull it in.
// An undo moves the belt back, without the vacuum cleaner. With the last card, the belt fades out.
void DirectionalScrollViewRenderer::UpdateView() {
    State now{Data->CurrentNormalDistance(), Data->InTable()};
    auto previous = _shownState;
    _shownState = now;

    if (!previous) {  // the first call: no animation
        float visibility = now.isShown ? 1 : 0;
        auto& belt = raycastImage->Object();
        belt.SetAnchoredPosition({0, -now.movedBy});
        raycastCanvasGroup->alpha = visibility;  // contains the belt
        vacuumCleaner->SetLocalScale(visibility);
        return;
    }

    bool hasMoved = now.movedBy != previous->movedBy;
    bool hasChangedVisibility = now.isShown != previous->isShown;
    if (!hasMoved && !hasChangedVisibility)
        return;
    StopRoutines();  // first, so that the new animation starts with a vacuum cleaner at rest
    if (hasChangedVisibility)
        Show(now.isShown);
    if (hasMoved) {  // the belt may also move while it fades out
        bool movesForwards = now.movedBy > previous->movedBy;  // false for an undo
        Run(/*usesVacuumCleaner=*/now.isShown && movesForwards);
    }
}

void DirectionalScrollViewRenderer::Show(bool isShown) {
    Tween::KillAll(*vacuumCleaner);
    Tween::KillAll(*raycastCanvasGroup);
    Tween::Scale(vacuumCleaner, isShown ? 1 : 0, 0.25f);
    TweenExtensions::DoGroupFade(raycastCanvasGroup, isShown ? 1 : 0, 0.25f);
}

float DirectionalScrollViewRenderer::MaxRunDuration() const { return AnimationSettings::Instance().maxDirectionalScrollDuration; }

// Moves the belt and its cards to their new places. When the belt moves forwards, the vacuum cleaner seems to pull it.
void DirectionalScrollViewRenderer::Run(bool usesVacuumCleaner) {
    constexpr float MinRunDuration = 0.4f;
    auto& belt = raycastImage->Object();  // still at its old place; the new one is `movedBy` below its first position
    float distance = std::abs(belt.AnchoredPosition().y + _shownState->movedBy);
    float duration = std::max(MinRunDuration, std::min(distance / AnimationSettings::Instance().directionalScrollSpeed, MaxRunDuration()));
    float delay = _delay;  // the current move has asked for it (OnBeforeStartViewAction), so it doesn't count for the next one
    _delay = 0;

    // The cards move as far as the belt. CurrentDistance() is `movedBy` as a vector on the table, which points against the movement.
    _riders.SlideTo(-Data->CurrentDistance(), duration, delay);
    Tween::KillAll(belt);
    Tween::AnchoredMove(belt, {0, -_shownState->movedBy}, duration).Ease(Ease::OutSine).Delay(delay);
    if (usesVacuumCleaner)
        StartRoutine(AnimateVacuumCleaner(delay, duration));
}

// The vacuum cleaner shakes and blows while the belt moves.
Routine DirectionalScrollViewRenderer::AnimateVacuumCleaner(float delay, float duration) {
    Finally stopVacuumCleaner([this] {
        Tween::KillAll(*flowImage);
        TweenExtensions::DOSafeFade(flowImage, 0, 0.2f);
        Tween::KillAll(*vacuumCleaner);
        vacuumCleaner->SetLocalScale(1);
    });
    if (delay > 0)
        co_await Seconds(delay);

    AudioManager::Instance().PlaySfx("Level/vacuum_cleaner");
    TweenExtensions::DOSafeFade(flowImage, 1, 0.1f);
    Tween::ShakeScale(flowImage->Object(), {0, 0.02f, 0}, duration, {.swings = 4, .randomness = 5, .fades = false});
    Tween::ShakeScale(vacuumCleaner, {0.1f, 0.15f, 0}, 0.2f, {.swings = 2, .randomness = 95, .fades = false});
    co_await Seconds(duration);
}
