#include "View/Common/DisplayUserClick.h"

#include "Engine/Input/Input.h"
#include "Engine/Templates/ComponentTable.h"
#include "Settings/GeneralSettings.h"
#include "View/Common/CanvasUtil.h"

COMPONENT(DisplayUserClick, Component)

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

void DisplayUserClick::OnUpdate() {
    bool isTouched = std::exchange(_lastPress, Input::LastPressFrame()) != Input::LastPressFrame() || Input::TouchCount() > 0;
    if (isTouched && GeneralSettings::Instance().shouldDisplayClick)
        _framesLeft = 20;
    _marker->Object().SetActive(_framesLeft > 0);
    if (_framesLeft-- > 0)
        _marker->Object().SetPosition(Input::LastPosition());
}
