#include "View/Areas/AreaView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Text/Label.h"
#include "Features/Areas/AreasData.h"
#include "View/Common/ButtonAl.h"

#include <algorithm>

COMPONENT(AreaView, Component, intervalDuration, wholeSequenceSpeed, chalkTag)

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
        if (auto item = child->Find<AreaPropAnimationBase>())
            _items.push_back(item);
    RunOn();
}

void AreaView::RunOn() {
    auto background = Object().FindDescendant("Background");
    auto picture = background ? background->Find<AtlasImage>() : Ref<AtlasImage>();
    if (!picture)
        return;
    auto size = Object().Size();
    for (auto side : {Vector2{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
        if (side.y != 0 && GoOn(picture->spriteName, side.y > 0))
            continue;
        auto beyond = SceneObject::Create("Beyond", Object());
        beyond->MoveToBack();
        beyond->SetSize(size);
        beyond->SetAnchoredPosition({side.x * (size.x - 1), side.y * (size.y - 1)});
        beyond->SetLocalScale({side.x != 0 ? -1.0f : 1.0f, side.y != 0 ? -1.0f : 1.0f, 1});
        auto mirrored = beyond->Add<AtlasImage>();
        mirrored->SetSprite(picture->spriteName);
        mirrored->takesTouches = false;
        mirrored->runsOn = picture->runsOn;
    }
}

// Shows the sprite "…_above" or "…_below" beyond the edge of the room. Returns false if there is no such sprite. Rooms whose floor or roof
// is drawn in perspective need it, because a mirrored copy of the background wouldn't fit.
bool AreaView::GoOn(const std::string& room, bool isAbove) {
    auto name = room + (isAbove ? "_above" : "_below");
    auto* sprite = SpriteAtlas::Find(name);
    if (!sprite)
        return false;
    auto beyond = SceneObject::Create("Beyond", Object());
    beyond->MoveToBack();
    beyond->SetSize(sprite->size);
    beyond->SetAnchoredPosition({0, (isAbove ? 0.5f : -0.5f) * (Object().Size().y + sprite->size.y - 2)});
    auto image = beyond->Add<AtlasImage>();
    image->SetSprite(name);
    image->takesTouches = false;
    return true;
}

Ref<AreaPropAnimationBase> AreaView::Get(int taskId) const {
    auto found = std::find_if(_items.begin(), _items.end(), [=](auto& item) { return item->id == taskId; });
    return found == _items.end() ? Ref<AreaPropAnimationBase>() : *found;
}

void AreaView::InitializeProgress(const std::vector<OneAreaCompletedTask>& completedTasks) {
    StopAnimations();
    for (auto& item : _items) {
        auto done = std::find_if(completedTasks.begin(), completedTasks.end(), [&](auto& task) { return task.TaskId == item->id; });
        if (done == completedTasks.end())
            item->UnCompleteFullGraphNoAnimation();
        else
            item->CompleteFullGraphNoAnimation(done->ChoiceId);
    }
}

void AreaView::InitializeProgress(const CurrentAreaData& current) {
    InitializeProgress(current.userCompletedTasks);
    for (int id : current.activeTasks)
        if (auto item = Get(id))
            item->ShowChalk();
}

void AreaView::DrawNewChalk(const CurrentAreaData& current) {
    for (int id : current.activeTasks)
        if (auto item = Get(id); item && !item->Object().IsActive())
            item->DrawChalk();
}

void AreaView::ShowTags(const std::vector<const OneAreaTaskSettings*>& tasks) {
    HideTags();
    for (auto* task : tasks)
        if (auto item = Get(task->Id)) {
            auto& tag = _tags.emplace_back(SceneObject::FromTemplate(chalkTag, Object()));
            tag->SetPosition(item->GetMyTaskButtonPosition());
            tag->FindDescendant("Price")->Get<Label>()->SetText(Compose(task->Price));
            tag->Get<ButtonAl>()->click.Subscribe(*this, [this] { tagTapped.Raise(); });
        }
}

void AreaView::HideTags() {
    for (auto& tag : _tags)
        if (tag)
            tag->Destroy();
    _tags.clear();
}

Routine AreaView::AnimateCompleteSequence(std::vector<int32_t> tasksOrder) {
    InitializeProgress(std::vector<OneAreaCompletedTask>{});
    _currentSequence = Tween::Sequence();
    for (int id : tasksOrder)
        if (auto item = Get(id)) {
            _currentSequence.Append(item->AnimationSequence(OneAreaTaskSettings::NoChoice, false, wholeSequenceSpeed));
            _currentSequence.AppendInterval(intervalDuration);
        }
    co_await _currentSequence;
}

void AreaView::StopAnimations() { _currentSequence.Kill(); }
