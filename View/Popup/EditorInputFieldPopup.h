#pragma once

#include "Engine/Text/InputField.h"
#include "View/Popup/Popup.h"

// Asks for a text, in tools that only developers use.
class EditorInputFieldPopup : public Popup {
public:
    Ref<Label> titleLabel;
    Ref<InputField> inputField;

    static void Show(std::string_view title, Callback<const std::string&> onSend, std::string_view text = {});
    void OnSendClicked();

private:
    void OnStart() override;

    Callback<const std::string&> _onSend;
};
