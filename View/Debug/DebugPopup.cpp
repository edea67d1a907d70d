/*
 * Builds the developers' menu and its helper popups. When the menu starts, it makes one button for
 * each registered command, and a click on the button runs that command's callback. A command that
 * needs a value can open DebugInputPopup, which closes itself before it hands the typed text to
 * its callback.
 */
#include "View/Debug/DebugPopup.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Model/Login/DynamicSettingsModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Utility/Log.h"

#include <algorithm>

COMPONENT(DebugButtonRenderer, Component, titleLabel, OnClick)
COMPONENT(DebugPopup, Popup, listHolder, buttonTemplate)
COMPONENT(DebugInputPopup, Popup, titleLabel, inputField, OnSubmitClicked)
COMPONENT(TimeDebugPopup, Popup, timeValue, OnPlusClicked, OnMinusClicked)

void DebugButtonRenderer::Initialize(const DebugButtonData& command) {
    // Keeps a copy, because the list that OnStart() loops over is gone after the loop.
    _debugButtonData = command;
    titleLabel->SetText(command.Title);
}

bool DebugPopup::IsAllowed() { return DynamicSettingsModel::Instance().EnabledDebugPopup(); }

Ref<DebugPopup> DebugPopup::Show() { return FromTemplate<DebugPopup>("UI/Popup/DebugPopup"); }

void DebugPopup::OnStart() {
    for (auto& command : DebugButtonData::All())
        SceneObject::FromTemplate(buttonTemplate, listHolder)->Get<DebugButtonRenderer>()->Initialize(command);
}

void DebugPopup::Relogin() { World::Get().LoadScene("LoginScene"); }

void DebugPopup::SetUserJourneyLevel(int level) { ProgressionModel::Instance().ReachLevel(level); }

Ref<DebugInputPopup> DebugInputPopup::Show(std::string_view title, Callback<const std::string&> callback) {
    auto popup = FromTemplate<DebugInputPopup>("UI/Popup/DebugInput");
    popup->titleLabel->SetText(title);
    popup->_callback = std::move(callback);
    return popup;
}

// Closes the popup and passes on what the developer has typed.
void DebugInputPopup::Answer(const std::string& text) {
    auto callback = std::move(_callback);  // in case Close() destroys this popup
    Close();
    callback(text);
}

Ref<TimeDebugPopup> TimeDebugPopup::Show() { return FromTemplate<TimeDebugPopup>("UI/Popup/TimeDebugPopup"); }

void TimeDebugPopup::ChangeScale(float step) {
    // The lower limit equals one button step: minus at 0.25 gives max(0.25, 0) = 0.25, so it can't
    // stop time. OnStart() passes 0 to show the current scale.
    Time::SetScale(std::max(0.25f, Time::Scale() + step));
    timeValue->SetText(Compose(Time::Scale()));
}
