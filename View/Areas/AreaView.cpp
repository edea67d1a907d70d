#include "View/Areas/AreaView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Text/Label.h"
#include "Features/Areas/AreasData.h"
#include "View/Common/ButtonAl.h"

#include <algorithm>

COMPONENT(AreaView, Component, intervalDuration, wholeSequenceSpeed, chalkTag)

// Shows a room of the player's home in the holder. If that fails, reports the error and returns an empty reference, so that the game goes
// on.
Ref<AreaView> AreaView::Place(const OneAreaSettings* area, Ref<SceneObject> holder) {
    holder->DestroyChildren();
    Ref<AreaView> view;
    Guard("room", [&] {
        if (!area)
            throw std::runtime_error("the settings don't have this room");
        view = SceneObject::FromTemplate("Areas/" + area->AreaName, holder)->Get<AreaView>();
    });
    return view;
}

// Anchors the room at its pivot, which lies in its upper part. So a wide screen cuts off floor rather than the
// things that hang on the wall.
void AreaView::OnCreated() {
    Object().SetAnchors(Object().Pivot(), Object().Pivot());
    Object().SetAnchoredPosition({});

    for (auto& child : Object().Children())
        if (auto piece = child->Find<AreaPropAnimationBase>())
            _pieces.push_back(piece);
    ExtendBackground();
}

// Neighbouring pictures overlap by one unit, so that no gap shows between them.
constexpr float Overlap = 1;

// Surrounds the room with mirrored copies of its background. Above and below the room, uses a sprite made for that place if there is one.
void AreaView::ExtendBackground() {
    auto background = Object().FindDescendant("Background");
    auto picture = background ? background->Find<AtlasImage>() : Ref<AtlasImage>();
    if (!picture)
        return;

    auto size = Object().Size();
    for (auto side : {Vector2{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
        bool isVertical = side.y != 0;
        if (isVertical) {
            bool hasOwnSprite = ExtendVertically(picture->spriteName, /*isAbove=*/side.y > 0);
            if (hasOwnSprite)
                continue;
        }

        auto copy = SceneObject::Create("Beyond", Object());
        copy->MoveToBack();
        copy->SetSize(size);
        copy->SetAnchoredPosition({side.x * (size.x - Overlap), side.y * (size.y - Overlap)});
        copy->SetLocalScale({isVertical ? 1.0f : -1.0f, isVertical ? -1.0f : 1.0f, 1});

        auto mirroredPicture = copy->Add<AtlasImage>();
        mirroredPicture->SetSprite(picture->spriteName);
        mirroredPicture->takesTouches = false;
        mirroredPicture->runsOn = picture->runsOn;  // if true, also fills the sides of a window that is wider than the game
    }
}

// Shows the sprite "…_above" or "…_below" beyond the edge of the room. Returns false if there is no such sprite. Rooms whose floor or roof
// is drawn in perspective need it, because a mirrored copy of the background wouldn't fit.
bool AreaView::ExtendVertically(const std::string& backgroundName, bool isAbove) {
    auto spriteName = backgroundName + (isAbove ? "_above" : "_below");
    auto* sprite = SpriteAtlas::Find(spriteName);
    if (!sprite)
        return false;

    auto extension = SceneObject::Create("Beyond", Object());
    extension->MoveToBack();
    extension->SetSize(sprite->size);
    extension->SetAnchoredPosition({0, (isAbove ? 0.5f : -0.5f) * (Object().Size().y + sprite->size.y - 2 * Overlap)});

    auto image = extension->Add<AtlasImage>();
    image->SetSprite(spriteName);
    image->takesTouches = false;
    return true;
}

// A piece of furniture and the task that builds it have the same id.
Ref<AreaPropAnimationBase> AreaView::FindPiece(int taskId) const {
    auto found = std::find_if(_pieces.begin(), _pieces.end(), [=](auto& piece) { return piece->id == taskId; });
    return found == _pieces.end() ? Ref<AreaPropAnimationBase>() : *found;
}

// Shows the pieces that the player has built, each in the chosen variant, and hides all others.
void AreaView::InitializeProgress(const std::vector<OneAreaCompletedTask>& completedTasks) {
    StopAnimations();
    for (auto& piece : _pieces) {
        auto isOfPiece = [&](auto& task) { return task.TaskId == piece->id; };
        auto completedTask = std::find_if(completedTasks.begin(), completedTasks.end(), isOfPiece);
        if (completedTask == completedTasks.end())
            piece->UnCompleteFullGraphNoAnimation();
        else
            piece->CompleteFullGraphNoAnimation(completedTask->ChoiceId);
    }
}

// Shows the pieces that the player has built. Those that can be built now are drawn in chalk.
void AreaView::InitializeProgress(const CurrentAreaData& current) {
    InitializeProgress(current.userCompletedTasks);
    for (int id : current.activeTasks)
        if (auto piece = FindPiece(id))
            piece->ShowChalk();
}

// When a piece is built, others may become available. Draws them in chalk, animated.
void AreaView::DrawNewChalk(const CurrentAreaData& current) {
    for (int id : current.activeTasks) {
        auto piece = FindPiece(id);
        if (piece && !piece->Object().IsActive())
            piece->DrawChalk();
    }
}

// Shows a tag over each of these pieces, with its price in stars. A tap on a tag opens build mode.
void AreaView::ShowPriceTags(const std::vector<const OneAreaTaskSettings*>& tasks) {
    HidePriceTags();
    for (auto* task : tasks) {
        auto piece = FindPiece(task->Id);
        if (!piece)
            continue;

        auto tag = SceneObject::FromTemplate(chalkTag, Object());
        _priceTags.push_back(tag);
        tag->SetPosition(piece->GetMyTaskButtonPosition());
        tag->FindDescendant("Price")->Get<Label>()->SetText(Compose(task->Price));
        tag->Get<ButtonAl>()->click.Subscribe(*this, [this] { priceTagTapped.Raise(); });
    }
}

void AreaView::HidePriceTags() {
    for (auto& tag : _priceTags)
        if (tag)
            tag->Destroy();
    _priceTags.clear();
}

// Empties the room and lets its pieces appear again, one after the other. Players see this when they look at a finished
// room whose pieces have no variants.
Routine AreaView::AnimateCompleteSequence(std::vector<int32_t> tasksOrder) {
    InitializeProgress(std::vector<OneAreaCompletedTask>{});
    _currentSequence = Tween::Sequence();
    for (int id : tasksOrder) {
        auto piece = FindPiece(id);
        if (!piece)
            continue;
        _currentSequence.Append(piece->AnimationSequence(OneAreaTaskSettings::NoChoice, /*showParticle=*/false, wholeSequenceSpeed));
        _currentSequence.AppendInterval(intervalDuration);
    }
    co_await _currentSequence;
}

void AreaView::StopAnimations() { _currentSequence.Kill(); }
