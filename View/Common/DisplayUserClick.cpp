#include "View/Common/DisplayUserClick.h"

#include "Engine/Input/Input.h"
#include "Engine/Templates/ComponentTable.h"
#include "Settings/GeneralSettings.h"
#include "View/Common/CanvasUtil.h"

COMPONENT(DisplayUserClick, Component)

// Creates the marker that shows where the player touches the screen.
void DisplayUserClick::OnCreated() {
    ActorSingletonPersistent::OnCreated();
    constexpr int AboveAll = 2000;
    CanvasUtil::AddCanvas(Object(), AboveAll);

    auto marker = SceneObject::Create("Marker", Object());
    marker->SetSize({40, 40});
    _marker = marker->Add<AtlasImage>();
    _marker->takesTouches = false;
    _marker->SetSprite("badge");
    marker->SetActive(false);
}

// Shows the marker during a touch and some frames longer, so that quick taps are visible, too.
void DisplayUserClick::OnUpdate() {
    bool hasNewPress = Input::LastPressFrame() != _lastPressFrame;
    _lastPressFrame = Input::LastPressFrame();

    bool isTouched = hasNewPress || Input::TouchCount() > 0;
    if (isTouched && GeneralSettings::Instance().shouldDisplayClick)
        _framesLeft = 20;

    bool isShown = _framesLeft > 0;
    _marker->Object().SetActive(isShown);
    if (isShown) {
        _marker->Object().SetPosition(Input::LastPosition());
        --_framesLeft;
    }
}
