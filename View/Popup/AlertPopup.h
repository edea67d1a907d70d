#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

enum class AlertType : int32_t { YesNo, Ok };

// Asks a question, or tells something.
class AlertPopup : public Popup {
public:
    Ref<ButtonAl> confirmButton, cancelButton, closeButton;
    Ref<Label> titleLabel, descriptionLabel;

    // Texts in the player's language. A button without one keeps that of the template. The popup has gone when the answer
    // comes, so it may open the next one.
    static Ref<AlertPopup> Show(std::string_view title, std::string_view message, Callback<bool> onAction,
                                std::string_view confirmActionText = {}, std::string_view cancelBtnText = {},
                                AlertType alertType = AlertType::YesNo);
    // Something doesn't work: says what, in the player's language, and has one button.
    static Ref<AlertPopup> ShowTrouble(std::string_view message, std::string_view buttonTerm = "alert_button_ok");

private:
    void OnConfirmAction() { Answer(true); }
    void OnCancelAction() { Answer(false); }
    void Answer(bool isYes);

    Callback<bool> _callback;
};
