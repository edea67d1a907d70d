#include "View/HappyMeal/HappyMealShelf.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/HappyMeal/HappyMealModel.h"
#include "Services/Audio/AudioManager.h"

#include <algorithm>
#include <cmath>

COMPONENT(HappyMealCellRenderer, Component, imgHit, imgMiss, imgJar, imgBreakAnim, imgJarHitGlow, place, jarHolder)
COMPONENT(HappyMealShelfContainer, Component, cell, row)
COMPONENT(HappyMealShelvesController, Component, shelvesScrollView, wall, shelf)

namespace {
constexpr float ShelfHeight = 282, WallHeight = 480;
}

// ---- HappyMealCellRenderer

// Shows a slot of the shelf: empty, with a jar that isn't checked yet, with a jar in its right slot, or with the pieces of a jar that was
// in the wrong slot. Jars are checked when the shelf is full.
void HappyMealCellRenderer::Init(const HappyMealChoice& choice) {
    bool hasJar = choice.Jar.CanShow();
    bool isChecked = choice.CanReveal;
    bool isRight = choice.Hit;
    bool isBroken = isChecked && !isRight;

    if (hasJar)
        SetPickedJar(choice.Jar);
    imgJar->Object().SetActive(hasJar && !isBroken);
    imgMiss->Object().SetActive(isBroken);
    imgHit->Object().SetActive(isRight);
    place->SetActive(!hasJar);
}

void HappyMealCellRenderer::SetPickedJar(HappyMealJar jar) {
    imgJar->SetSprite(GetJarSprite(jar));
    imgMiss->SetSprite("jar_miss_" + std::to_string(jar.Id));
    imgJar->Object().SetActive(true);
    place->SetActive(false);
}

// Shows whether the jar is in the right slot. If so, it shines and hops. Otherwise it breaks, and spice in its colour flies out. Returns
// the time until the end of this animation in seconds, including the delay.
float HappyMealCellRenderer::AnimateComplete(const HappyMealChoice& choice, float delay) {
    constexpr const char* SpiceColours[] = {"#D5412F", "#3A2E5C", "#5E9E3E", "#F4B134", "#FBE3BE", "#84529C", "#4E9CC8"};
    if (choice.Hit) {
        AnimateHit(delay);
        return delay + 0.8f;
    }

    auto colourIndex = static_cast<size_t>(choice.Jar.Id - 1) % std::size(SpiceColours);
    imgBreakAnim->colour = Colour::Of(SpiceColours[colourIndex]);
    StartRoutine(StartMissFlow(delay));
    return delay + 0.45f;
}

// The jar is in the right slot: it glows, shakes and hops.
void HappyMealCellRenderer::AnimateHit(float delay) {
    imgHit->Object().SetActive(true);
    imgJarHitGlow->Object().SetActive(true);
    imgHit->SetAlpha(0);
    imgJarHitGlow->SetAlpha(0);

    auto playSound = [] { AudioManager::Instance().PlaySfx("happy_meal_jar_hit"); };
    TweenExtensions::DOSafeFade(imgHit, 1, 0.8f).Delay(delay).OnStart({*this, playSound});
    auto glow = Tween::Sequence().On(*this);
    glow.AppendInterval(delay);
    glow.Append(TweenExtensions::DOSafeFade(imgJarHitGlow, 1, 0.4f));
    glow.Append(TweenExtensions::DOSafeFade(imgJarHitGlow, 0, 0.6f));

    Tween::ShakeRotation(imgJar->Object(), {0, 0, 5}, 0.4f, {}).Delay(delay);
    auto sameSpot = jarHolder->LocalPosition();  // the jar only hops up and down
    TweenExtensions::DoProperLocalJump(jarHolder, sameSpot, 20, /*hops=*/1, /*jumpDuration=*/0.4f, /*landingDuration=*/0.4f).Delay(delay);
}

// The jar is in the wrong slot. Shows for a moment how it bursts, and then its pieces, which stay there.
Routine HappyMealCellRenderer::StartMissFlow(float delay) {
    co_await Seconds(delay);
    AudioManager::Instance().PlaySfx("happy_meal_jar_break");
    imgJar->Object().SetActive(false);
    imgBreakAnim->SetSprite("jar_break_frame_1");
    imgBreakAnim->SetAlpha(1);
    imgBreakAnim->Object().SetActive(true);

    auto& pieces = imgMiss->Object();
    pieces.SetActive(true);
    pieces.SetLocalScale(0);
    Tween::Scale(pieces, 1, 0.4f);

    co_await Seconds(0.05);
    imgBreakAnim->SetSprite("jar_break_frame_2");
    co_await TweenExtensions::DOSafeFade(imgBreakAnim, 0, 0.1f).Delay(0.05f);
    imgBreakAnim->Object().SetActive(false);
}

bool HappyMealCellRenderer::CanAnimate() const { return !imgHit->Object().IsActiveSelf(); }

// ---- HappyMealShelfContainer

// The more jars, the closer they stand.
void HappyMealShelfContainer::Init(const HappyMealChoices& choices, size_t numOfCells) {
    constexpr float MaxSpacing = 56;
    auto& holder = row->Object();
    for (size_t i = 0; i < numOfCells; ++i) {
        auto renderer = SceneObject::FromTemplate(cell, holder)->Get<HappyMealCellRenderer>();
        renderer->Init(i < choices.Choices.size() ? choices.Choices[i] : HappyMealChoice{});
        cells.push_back(renderer);
    }

    float freeWidth = holder.Size().x - static_cast<float>(numOfCells) * cells.front()->Object().Size().x;
    auto gaps = static_cast<float>(std::max<size_t>(2, numOfCells) - 1);
    row->spacing = std::min(MaxSpacing, freeWidth / gaps);
}

// ---- HappyMealShelvesController

void HappyMealShelvesController::OnStarted() { shelvesScrollView->scrolled.Subscribe(*this, &HappyMealShelvesController::MoveWall); }

void HappyMealShelvesController::MoveWall() {
    // The wall repeats itself every WallHeight.
    float offset = std::fmod(_wallShift + shelvesScrollView->Offset(), WallHeight);
    if (offset < 0)
        offset += WallHeight;
    wall->SetAnchoredPosition({0, offset});
}

// Places a shelf `top` below the upper edge of the scrolled wall, and ends the wall below this shelf.
void HappyMealShelvesController::PositionShelf(size_t index, float top) {
    auto& object = _shelves[index]->Object();
    object.SetPivot({0.5f, 1});
    object.SetAnchors({0.5f, 1}, {0.5f, 1});
    object.SetAnchoredPosition({0, -top});  // y grows upwards
    shelvesScrollView->content->SetSizeDelta({0, top + ShelfHeight});
}

void HappyMealShelvesController::AddShelf(const HappyMealChoices& choices, size_t numOfCells) {
    auto newShelf = SceneObject::FromTemplate(shelf, shelvesScrollView->content)->Get<HappyMealShelfContainer>();
    newShelf->Init(choices, numOfCells);
    _shelves.push_back(newShelf);
    size_t index = _shelves.size() - 1;
    PositionShelf(index, static_cast<float>(index) * ShelfHeight);
}

// Shows a shelf for each earlier try on this page, and below them the shelf that the player fills.
void HappyMealShelvesController::Init(const HappyMealCurrentStage& stage) {
    for (auto& choices : stage.PrevChoices)
        AddShelf(choices, stage.Cells.size());
    if (!stage.Deck.empty())
        AddShelf(stage.CurrentChoices, stage.Cells.size());
    shelvesScrollView->SetOffset(shelvesScrollView->MaxOffset());
}

Routine HappyMealShelvesController::ScrollTo(float offset) {
    constexpr float Duration = 0.5f;
    float speed = std::abs(offset - shelvesScrollView->Offset()) / Duration;
    shelvesScrollView->ScrollTo(offset, std::max(1.0f, speed));
    co_await Seconds(Duration);
}

// Scrolls back to the last shelf, which the player fills, if the player has scrolled up to earlier ones.
Routine HappyMealShelvesController::EnsureScrollPosition() {
    float end = shelvesScrollView->MaxOffset();
    bool isAtEnd = std::abs(shelvesScrollView->Offset() - end) < 1;
    if (isAtEnd)
        co_return;
    co_await ScrollTo(end);
}

// Slides in the shelf for the next try from below. It already contains the jars that were in the right slot.
Routine HappyMealShelvesController::AddCurrentShelf() {
    auto& stage = HappyMealModel::Instance().State()->Stage;
    AddShelf(stage.CurrentChoices, stage.Cells.size());

    auto& newShelf = _shelves.back()->Object();
    auto endPosition = newShelf.LocalPosition();
    newShelf.SetLocalPosition(endPosition - Vector3{0, ShelfHeight, 0});
    Tween::LocalMove(newShelf, endPosition, 0.5f);
    TweenExtensions::DoFullAlpha(newShelf, 1, 0.3f, /*initialAlpha=*/0);  // fades in
    co_await ScrollTo(shelvesScrollView->MaxOffset());
}

// Puts the new shelf so far below that no old shelf is visible any more when the new one has scrolled in. After the last page there is no
// new shelf.
Routine HappyMealShelvesController::TurnPage() {
    auto& game = *HappyMealModel::Instance().State();
    float distance = shelvesScrollView->Offset() + shelvesScrollView->ViewLength();
    auto oldShelves = std::move(_shelves);
    _shelves.clear();
    if (!game.FullyCompleted) {
        AddShelf(game.Stage.CurrentChoices, game.Stage.Cells.size());
        PositionShelf(0, distance);
    }
    shelvesScrollView->content->SetSizeDelta({0, distance + shelvesScrollView->ViewLength()});
    co_await ScrollTo(distance);

    for (auto& oldShelf : oldShelves)
        oldShelf->Object().Destroy();

    // Only the new shelf is left, so it moves to the top, at offset 0. _wallShift keeps the wall behind it where it is.
    _wallShift += distance;
    if (!_shelves.empty())
        PositionShelf(0, 0);
    shelvesScrollView->SetOffset(0);
    MoveWall();
}

// Returns the slot in which this jar stands, unless it is the right one.
Ref<HappyMealCellRenderer> HappyMealShelvesController::FindSlotOf(HappyMealJar jar, const HappyMealChoices& choices) const {
    for (size_t i = 0; i < choices.Choices.size(); ++i)
        if (choices.Choices[i].Jar == jar && !choices.Choices[i].Hit)
            return FindNextSlot(i);  // the slot with this index
    return {};
}

// Shows which jars on the player's shelf are right. Skips jars that were already right in an earlier try.
Routine HappyMealShelvesController::AnimateCompleteSequence(HappyMealChoices choices) {
    float delay = 0;
    float endTime = 0;
    for (size_t i = 0; i < choices.Choices.size(); ++i) {
        auto cell = _shelves.back()->cells.at(i);
        bool wasAlreadyRight = !cell->CanAnimate();
        if (wasAlreadyRight)
            continue;

        endTime = std::max(endTime, cell->AnimateComplete(choices.Choices[i], delay));
        delay += 0.2f;
    }
    co_await Seconds(endTime);
}

// All jars on the last shelf are right: lets them fly up one after the other, and then into the pot.
Routine HappyMealShelvesController::AnimateSuccessSequence(Ref<SceneObject> popHolder, Ref<SceneObject> targetPos) {
    std::vector<Ref<SceneObject>> jars;
    auto playSound = [] { AudioManager::Instance().PlaySfx("happy_meal_jar_fly"); };
    for (auto& cell : _shelves.back()->cells) {
        auto& jar = cell->imgJar->Object();
        float delay = 0.1f * static_cast<float>(jars.size());
        jar.SetParent(popHolder);
        Tween::Scale(jar, 1.1f, 0.2f);
        Tween::Move(jar, {jar.Position().x, Object().Position().y, 0}, 0.4f).Delay(delay).OnStart({*this, playSound});
        cell->imgHit->Object().SetActive(false);  // the sign that the jar is right
        cell->place->SetActive(true);             // the empty slot
        jars.emplace_back(jar);
    }
    float lastDelay = 0.1f * static_cast<float>(jars.size() - 1);
    co_await Seconds(lastDelay + 0.4);

    for (size_t i = 0; i < jars.size(); ++i) {
        float delay = 0.1f * static_cast<float>(i);
        Tween::Jump(jars[i], targetPos->Position(), 160, 1, 0.8f).Delay(delay);
        Tween::Scale(jars[i], 0.2f, 0.8f).Delay(delay);
    }
    for (size_t i = 0; i < jars.size(); ++i) {
        co_await Seconds(i == 0 ? 0.8 : 0.1);
        jars[i]->Destroy();
    }
}
