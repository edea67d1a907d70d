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

// The developers' menu. Its commands change what the player has. The server decides whether it can be opened (IsAllowed).
class DebugPopup : public Popup {
public:
    Ref<SceneObject> listHolder;
    TemplateRef buttonTemplate;

    static Ref<DebugPopup> Show();
    static bool IsAllowed();
    static void Relogin();  // logs in again with the stored game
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
    void OnStart() override { ChangeScale(0); }
    void OnPlusClicked() { ChangeScale(0.25f); }
    void OnMinusClicked() { ChangeScale(-0.25f); }
    void ChangeScale(float step);
};
