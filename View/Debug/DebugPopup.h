#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/InputField.h"
#include "View/Debug/DebugCommand.h"
#include "View/Popup/Popup.h"

class DebugButtonRenderer : public Component {
public:
    Ref<Label> titleLabel;

    void Initialize(const DebugButtonData& command);

private:
    void OnClick() { _debugButtonData.Callback(); }

    DebugButtonData _debugButtonData;
};

// For developers on a device, where the server allows it: changes what the player has, in one tap.
class DebugPopup : public Popup {
public:
    Ref<SceneObject> listHolder;
    TemplateRef buttonTemplate;

    static Ref<DebugPopup> Show();
    static bool IsAllowed();
    static void Relogin();  // begins anew with what is stored
    static void SetUserJourneyLevel(int level);

private:
    void OnStart() override;
};

// Asks for a value.
class DebugInputPopup : public Popup {
public:
    Ref<Label> titleLabel;
    Ref<InputField> inputField;

    static Ref<DebugInputPopup> Show(std::string_view title, Callback<const std::string&> callback);
    void Answer(const std::string& text);

private:
    void OnSubmitClicked() { Answer(inputField->Text()); }

    Callback<const std::string&> _callback;
};

// Lets the game run faster or slower.
class TimeDebugPopup : public Popup {
public:
    Ref<Label> timeValue;

    static Ref<TimeDebugPopup> Show();

private:
    void OnStart() override { Change(0); }
    void OnPlusClicked() { Change(0.25f); }
    void OnMinusClicked() { Change(-0.25f); }
    void Change(float step);
};
