#include "View/Level/Mechanics/Dough/DoughViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"

COMPONENT(DoughViewRenderer, TableViewRenderer, myPanelRect, counterHolder, lblCounter)
COMPONENT(RollingPinViewRenderer, Component, myImage)

void DoughViewRenderer::Initialize() {
    _rollingPin =
        SceneObject::FromTemplate("TableObjects/RollingPinViewRenderer", ViewController->popHolder)->Get<RollingPinViewRenderer>();
    _rollingPin->Object().SetActive(false);
}

void DoughViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    myPanelRect->SetLocalScale(0);
}

void DoughViewRenderer::FlyIn(float) { Tween::Scale(myPanelRect, 1, 0.6f); }

// Restores the drawing order of the cards on the dough, because they have arrived in another order.
void DoughViewRenderer::OnFinishedOpening() {
    for (auto* card : Data->MyCards)
        if (auto view = ViewController->GetCardViewRenderer(card->Id))
            view->Object().SetSiblingIndex(card->CardIndex);
}

// Shows the dough in its current size. Hides it when its last card has left. If an undo brings that card back, shows the dough again at
// once.
void DoughViewRenderer::AnimateSize(float duration) {
    int movesUntilRollingPin = Data->Counter + 1;  // the dough shrinks Counter times, and is rolled out with the next move
    lblCounter->SetText(std::to_string(movesUntilRollingPin));

    State now{Data->SettingsInfo.Size + Data->GetSizeDiff(), Data->InTable()};
    auto previous = _shownState;
    if (now == previous)
        return;
    _shownState = now;

    Tween::KillAll(*myPanelRect);
    if (duration > 0)
        Tween::Size(myPanelRect, now.size, duration);
    else
        myPanelRect->SetSize(now.size);
    if (previous.isShown && !now.isShown)
        Tween::Scale(myPanelRect, 0, 0.3f);
    else
        myPanelRect->SetLocalScale(now.isShown ? 1 : 0);
}

// Lets the rolling pin roll along the shrunken dough, which grows to its full size (settings.Size) meanwhile.
void RollingPinViewRenderer::StartAnimation(SceneObject& dough, const DoughSettings& settings) {
    bool isHorizontal = settings.Orientation == DoughOrientation::Horizontal;
    auto rect = dough.Rect();
    Vector2 start = isHorizontal ? Vector2{rect.min.x, rect.Centre().y} : Vector2{rect.Centre().x, rect.min.y};
    Vector2 distance = isHorizontal ? Vector2{settings.Size.x, 0} : Vector2{0, settings.Size.y};

    StopRoutines();
    float pinLength = isHorizontal ? rect.Size().y : rect.Size().x;
    Object().SetSize({pinLength, Object().Size().y});
    Object().SetLocalScale(dough.WorldScale().x / Object().Parent()->WorldScale().x);
    Object().SetRotation(Quaternion::Of({0, 0, settings.rotation.z + (isHorizontal ? 90.0f : 0.0f)}));
    Object().SetPosition(dough.ToWorld(start));
    Object().SetActive(true);
    StartRoutine(AnimateFlow(dough.ToWorld(start + distance)));
}

Routine RollingPinViewRenderer::AnimateFlow(Vector3 end) {
    Tween::KillAll(*myImage);
    myImage->SetAlpha(0);
    TweenExtensions::DOSafeFade(myImage, 1, 0.1f);
    TweenExtensions::DOSafeFade(myImage, 0, 0.2f).Delay(0.6f);
    AudioManager::Instance().PlaySfx("Level/rolling_pin");
    co_await Tween::Move(Object(), end, 0.8f);
    Object().SetActive(false);
}
