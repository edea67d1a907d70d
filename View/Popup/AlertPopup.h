#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

enum class AlertType : int32_t { YesNo, Ok };

// Asks a question with two buttons, or shows a message with one.
class AlertPopup : public Popup {
public:
    Ref<ButtonAl> confirmButton, cancelButton, closeButton;
    Ref<Label> titleLabel, descriptionLabel;

    // The texts must be translated already. If the text of a button is empty, the button keeps the text of the template. The popup is
    // closed before onAction runs, so onAction may open another one.
    static Ref<AlertPopup> Show(std::string_view title, std::string_view message, Callback<bool> onAction,
                                std::string_view confirmActionText = {}, std::string_view cancelBtnText = {},
                                AlertType alertType = AlertType::YesNo);
    // Tells the player that something doesn't work, with one button. The message must be translated already.
    static Ref<AlertPopup> ShowError(std::string_view message, std::string_view buttonTerm = "alert_button_ok");

private:
    void OnConfirmAction() { CloseAndAnswer(true); }
    void OnCancelAction() { CloseAndAnswer(false); }
    void CloseAndAnswer(bool isYes);

    Callback<bool> _callback;
};
