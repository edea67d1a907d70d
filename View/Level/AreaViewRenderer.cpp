#include "View/Level/AreaViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "View/Level/LevelViewController.h"

#include <algorithm>

COMPONENT(AreaViewRenderer, TableViewRenderer, myPanelRect, counterLabel, tool)

void AreaViewRenderer::Initialize() {
    myPanelRect->SetSize(Data->GetSettings().Size);
    _tool = SceneObject::FromTemplate(tool, ViewController->popHolder)->Get<AreaToolView>();
    _tool->Object().SetActive(false);
}

// Includes the counter, which sticks out of the element's own rectangle.
std::optional<Rect> AreaViewRenderer::VisibleRect() const {
    auto& counter = *counterLabel->Object().Parent();
    auto counterPosition = (Data->GetPosition() + counter.LocalPosition()).Flat();
    Rect counterRect{counterPosition + counter.Rect().min, counterPosition + counter.Rect().max};
    return Around(*TableViewRenderer::VisibleRect(), counterRect);
}

void AreaViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    myPanelRect->SetLocalScale(0);
}

void AreaViewRenderer::FlyIn(float) { Tween::Scale(myPanelRect, 1, 0.6f); }

// Shows how many moves are left until the element acts. Shrinks the panel below its cards when the last of them has left the table. If an
// undo brings that card back, shows the panel again at once, without an animation.
void AreaViewRenderer::UpdateView() {
    counterLabel->SetText(std::to_string(Data->Counter));

    bool isInTable = Data->InTable();
    if (_isShown == isInTable)
        return;
    bool isFirstCall = !_isShown.has_value();
    _isShown = isInTable;

    Tween::KillAll(*myPanelRect);
    if (!isFirstCall && !isInTable)
        Tween::Scale(myPanelRect, 0, 0.3f);
    else
        myPanelRect->SetLocalScale(isInTable ? 1 : 0);
}

// Lets a large tool, for example a hammer, fly in from the nearer side of the screen and work on this element. If the table has several
// elements of this type, their tools are smaller.
void AreaToolView::StartAnimation(const TableViewRenderer& element) {
    auto& level = *element.ViewController;
    auto type = element.GetData()->Type();
    auto elements = level.SolitaireEngine().TableController.GetTableElements();
    auto count = static_cast<size_t>(std::count_if(elements.begin(), elements.end(), [&](auto* other) { return other->Type() == type; }));

    constexpr float ScalesByCount[] = {1, 0.9f, 0.7f, 0.7f, 0.5f};  // for one to five elements
    constexpr float ScaleForMore = 0.6f;                            // for six and more
    bool isListed = count >= 1 && count <= std::size(ScalesByCount);
    float scale = (isListed ? ScalesByCount[count - 1] : ScaleForMore) * level.levelTableViewController->board->LocalScale().x;

    constexpr float DistanceFromScreen = 500;
    bool isFromRight = element.GetData()->GetPosition().x > 0;
    auto end = level.popHolder->ToLocal(element.Object().Position());
    auto start = end;
    start.x = (level.popHolder->Size().x + DistanceFromScreen) * (isFromRight ? 1.0f : -1.0f);

    StopRoutines();
    bool isMirrored = isFromRight == FacesRight();  // the tool must face the element
    Object().SetLocalScale({isMirrored ? -scale : scale, scale, scale});
    Object().SetActive(true);
    StartRoutine(AnimateFlow(start, end));
}

Routine AreaToolView::AnimateFlow(Vector3 start, Vector3 end) {
    Tween::KillAll(Object());
    Object().SetLocalPosition(start);
    co_await Tween::LocalMove(Object(), end, 0.8f);
    co_await Work();
    co_await Tween::LocalMove(Object(), start, wayBack);
    Object().SetActive(false);
}
