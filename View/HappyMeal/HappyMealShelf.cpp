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

void HappyMealCellRenderer::Init(const HappyMealChoice& choice) {
    bool isBroken = choice.CanReveal && !choice.Hit;
    if (choice.Jar.CanShow())
        SetPickedJar(choice.Jar);
    imgJar->Object().SetActive(choice.Jar.CanShow() && !isBroken);
    imgMiss->Object().SetActive(isBroken);
    imgHit->Object().SetActive(choice.Hit);
    place->SetActive(!choice.Jar.CanShow());
}

void HappyMealCellRenderer::SetPickedJar(HappyMealJar jar) {
    imgJar->SetSprite(GetJarSprite(jar));
    imgMiss->SetSprite("jar_miss_" + std::to_string(jar.Id));
    imgJar->Object().SetActive(true);
    place->SetActive(false);
}

float HappyMealCellRenderer::AnimateComplete(const HappyMealChoice& choice, float delay) {
    constexpr const char* Spices[] = {"#D5412F", "#3A2E5C", "#5E9E3E", "#F4B134", "#FBE3BE", "#84529C", "#4E9CC8"};
    if (choice.Hit) {
        AnimateHit(delay);
        return delay + 0.8f;
    }
    imgBreakAnim->colour = Colour::Of(Spices[static_cast<size_t>(choice.Jar.Id - 1) % std::size(Spices)]);
    StartRoutine(StartMissFlow(delay));
    return delay + 0.45f;
}

void HappyMealCellRenderer::AnimateHit(float delay) {
    imgHit->Object().SetActive(true);
    imgJarHitGlow->Object().SetActive(true);
    imgHit->SetAlpha(0);
    imgJarHitGlow->SetAlpha(0);
    auto ring = [] { AudioManager::Instance().PlaySfx("happy_meal_jar_hit"); };
    TweenExtensions::DOSafeFade(imgHit, 1, 0.8f).Delay(delay).OnStart({*this, ring});
    auto glow = Tween::Sequence().On(*this);
    glow.AppendInterval(delay);
    glow.Append(TweenExtensions::DOSafeFade(imgJarHitGlow, 1, 0.4f));
    glow.Append(TweenExtensions::DOSafeFade(imgJarHitGlow, 0, 0.6f));
    Tween::ShakeRotation(imgJar->Object(), {0, 0, 5}, 0.4f, {}).Delay(delay);
    TweenExtensions::DoProperLocalJump(jarHolder, jarHolder->LocalPosition(), 20, 1, 0.4f, 0.4f).Delay(delay);
}

Routine HappyMealCellRenderer::StartMissFlow(float delay) {
    co_await Seconds(delay);
    AudioManager::Instance().PlaySfx("happy_meal_jar_break");
    imgJar->Object().SetActive(false);
    imgBreakAnim->SetSprite("jar_break_frame_1");
    imgBreakAnim->SetAlpha(1);
    imgBreakAnim->Object().SetActive(true);
    imgMiss->Object().SetActive(true);
    imgMiss->Object().SetLocalScale(0);
    Tween::Scale(imgMiss->Object(), 1, 0.4f);
    co_await Seconds(0.05);
    imgBreakAnim->SetSprite("jar_break_frame_2");
    co_await TweenExtensions::DOSafeFade(imgBreakAnim, 0, 0.1f).Delay(0.05f);
    imgBreakAnim->Object().SetActive(false);
}

bool HappyMealCellRenderer::CanAnimate() const { return !imgHit->Object().IsActiveSelf(); }

// ---- HappyMealShelfContainer

// The more jars, the closer they stand.
void HappyMealShelfContainer::Init(const HappyMealChoices& choices, size_t numOfCells) {
    constexpr float Widest = 56;
    auto& holder = row->Object();
    for (size_t i = 0; i < numOfCells; ++i) {
        cells.push_back(SceneObject::FromTemplate(cell, holder)->Get<HappyMealCellRenderer>());
        cells.back()->Init(i < choices.Choices.size() ? choices.Choices[i] : HappyMealChoice{});
    }
    float free = holder.Size().x - static_cast<float>(numOfCells) * cells.front()->Object().Size().x;
    row->spacing = std::min(Widest, free / static_cast<float>(std::max<size_t>(2, numOfCells) - 1));
}

// ---- HappyMealShelvesController

void HappyMealShelvesController::OnStarted() { shelvesScrollView->scrolled.Subscribe(*this, &HappyMealShelvesController::MoveWall); }

void HappyMealShelvesController::MoveWall() {
    float way = std::fmod(_wallShift + shelvesScrollView->Offset(), WallHeight);
    wall->SetAnchoredPosition({0, way < 0 ? way + WallHeight : way});
}

void HappyMealShelvesController::Place(size_t index, float top) {
    auto& object = _shelves[index]->Object();
    object.SetPivot({0.5f, 1});
    object.SetAnchors({0.5f, 1}, {0.5f, 1});
    object.SetAnchoredPosition({0, -top});
    shelvesScrollView->content->SetSizeDelta({0, top + ShelfHeight});
}

void HappyMealShelvesController::AddShelf(const HappyMealChoices& choices, size_t numOfCells) {
    _shelves.push_back(SceneObject::FromTemplate(shelf, shelvesScrollView->content)->Get<HappyMealShelfContainer>());
    _shelves.back()->Init(choices, numOfCells);
    Place(_shelves.size() - 1, static_cast<float>(_shelves.size() - 1) * ShelfHeight);
}

void HappyMealShelvesController::Init(const HappyMealCurrentStage& stage) {
    for (auto& choices : stage.PrevChoices)
        AddShelf(choices, stage.Cells.size());
    if (!stage.Deck.empty())
        AddShelf(stage.CurrentChoices, stage.Cells.size());
    shelvesScrollView->SetOffset(shelvesScrollView->MaxOffset());
}

Routine HappyMealShelvesController::ScrollTo(float offset) {
    constexpr float Duration = 0.5f;
    shelvesScrollView->ScrollTo(offset, std::max(1.0f, std::abs(offset - shelvesScrollView->Offset()) / Duration));
    co_await Seconds(Duration);
}

Routine HappyMealShelvesController::EnsureScrollPosition() {
    float end = shelvesScrollView->MaxOffset();
    if (std::abs(shelvesScrollView->Offset() - end) < 1)
        co_return;
    co_await ScrollTo(end);
}

Routine HappyMealShelvesController::AddCurrentShelf() {
    auto& stage = HappyMealModel::Instance().State()->Stage;
    AddShelf(stage.CurrentChoices, stage.Cells.size());
    auto& added = _shelves.back()->Object();
    auto end = added.LocalPosition();
    added.SetLocalPosition(end - Vector3{0, ShelfHeight, 0});
    Tween::LocalMove(added, end, 0.5f);
    TweenExtensions::DoFullAlpha(added, 1, 0.3f, 0);
    co_await ScrollTo(shelvesScrollView->MaxOffset());
}

// Puts the new shelf so far below that no old shelf is visible any more when the new one has scrolled in. After the last page there is no
// new shelf.
Routine HappyMealShelvesController::TurnPage() {
    auto& game = *HappyMealModel::Instance().State();
    float way = shelvesScrollView->Offset() + shelvesScrollView->ViewLength();
    auto old = std::exchange(_shelves, {});
    if (!game.FullyCompleted) {
        AddShelf(game.Stage.CurrentChoices, game.Stage.Cells.size());
        Place(0, way);
    }
    shelvesScrollView->content->SetSizeDelta({0, way + shelvesScrollView->ViewLength()});
    co_await ScrollTo(way);
    for (auto& gone : old)
        gone->Object().Destroy();
    _wallShift += way;
    if (!_shelves.empty())
        Place(0, 0);
    shelvesScrollView->SetOffset(0);
    MoveWall();
}

Ref<HappyMealCellRenderer> HappyMealShelvesController::FindSlotOf(HappyMealJar jar, const HappyMealChoices& choices) const {
    for (size_t i = 0; i < choices.Choices.size(); ++i)
        if (choices.Choices[i].Jar == jar && !choices.Choices[i].Hit)
            return FindNextSlot(i);
    return {};
}

// Shows which jars are right. Skips jars that were already right in an earlier try.
Routine HappyMealShelvesController::AnimateCompleteSequence(HappyMealChoices choices) {
    float delay = 0, end = 0;
    for (size_t i = 0; i < choices.Choices.size(); ++i)
        if (auto cell = FindNextSlot(i); cell->CanAnimate()) {
            end = std::max(end, cell->AnimateComplete(choices.Choices[i], delay));
            delay += 0.2f;
        }
    co_await Seconds(end);
}

Routine HappyMealShelvesController::AnimateSuccessSequence(Ref<SceneObject> popHolder, Ref<SceneObject> targetPos) {
    std::vector<Ref<SceneObject>> jars;
    for (auto& cell : _shelves.back()->cells) {
        auto& jar = cell->imgJar->Object();
        float delay = 0.1f * static_cast<float>(jars.size());
        jar.SetParent(popHolder);
        Tween::Scale(jar, 1.1f, 0.2f);
        auto whirr = [] { AudioManager::Instance().PlaySfx("happy_meal_jar_fly"); };
        Tween::Move(jar, {jar.Position().x, Object().Position().y, 0}, 0.4f).Delay(delay).OnStart({*this, whirr});
        cell->imgHit->Object().SetActive(false);
        cell->place->SetActive(true);
        jars.emplace_back(jar);
    }
    float others = 0.1f * static_cast<float>(jars.size() - 1);
    co_await Seconds(others + 0.4);
    for (size_t i = 0; i < jars.size(); ++i) {
        float delay = 0.1f * static_cast<float>(i);
        Tween::Jump(jars[i], targetPos->Position(), 160, 1, 0.8f).Delay(delay);
        Tween::Scale(jars[i], 0.2f, 0.8f).Delay(delay);
    }
    for (auto& jar : jars) {
        co_await Seconds(&jar == jars.data() ? 0.8 : 0.1);
        jar->Destroy();
    }
}
