#include "View/Level/Mechanics/SliderBox/SliderBoxViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"

COMPONENT(SliderBoxViewRenderer, TableViewRenderer, myPanelRect, lid)

void SliderBoxViewRenderer::Initialize() {
    auto size = Data->SettingsInfo.Size;
    myPanelRect->SetSize(size);
    lid->SetSize({size.x / 2, size.y});
}

void SliderBoxViewRenderer::PrepareForOpening() {
    SetOwner(ViewController->levelTableViewController->AddLayer("Box"));
    Object().SetParent(Owner());
    TableViewRenderer::PrepareForOpening();
    Object().SetLocalScale(0);
}

// The lid covers one half of the box, and slides to the other half with every move of the player. It also slides while the box appears or
// disappears, so that it is always in the right place.
void SliderBoxViewRenderer::UpdateView() {
    State now{Data->OpenState, Data->InTable()};
    auto previous = _shownState;
    _shownState = now;

    if (!previous) {  // the first call: no animation
        lid->SetLocalPosition(LidPosition());
        Object().SetLocalScale(now.isShown ? 1 : 0);
        return;
    }
    if (now.lid != previous->lid)
        SlideLid();
    if (now.isShown && !previous->isShown)
        PopIn(0);
    else if (!now.isShown && previous->isShown)
        Vanish();
}

Vector3 SliderBoxViewRenderer::LidPosition() const {
    return {lid->Size().x * (Data->OpenState == SliderBoxStartState::Left ? -0.5f : 0.5f), 0};
}

void SliderBoxViewRenderer::SlideLid() {
    Tween::KillAll(*lid);
    Tween::LocalMove(lid, LidPosition(), 0.8f);
    AudioManager::Instance().PlaySfx("Level/sliding_move");
}

void SliderBoxViewRenderer::PopIn(float delay) {
    Tween::KillAll(Object());
    TweenExtensions::DOFullScale(Object(), {1.05f, 1.05f, 1}, 0.2f, 0.1f, delay);
}

void SliderBoxViewRenderer::Vanish() {
    Tween::KillAll(Object());
    Tween::Scale(Object(), 0, 0.2f);
}
