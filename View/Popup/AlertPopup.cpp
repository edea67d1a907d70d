#include "View/Popup/AlertPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Words.h"

COMPONENT(AlertPopup, Popup, confirmButton, cancelButton, closeButton, titleLabel, descriptionLabel, OnConfirmAction, OnCancelAction)

// Asks the player a question with two buttons, or shows a message with one.
Ref<AlertPopup> AlertPopup::Show(std::string_view title, std::string_view message, Callback<bool> onAction,
                                 std::string_view confirmActionText, std::string_view cancelBtnText, AlertType alertType) {
    auto popup = FromTemplate<AlertPopup>("UI/Popup/AlertPopup");
    popup->titleLabel->SetText(title);
    popup->descriptionLabel->SetText(message);
    popup->_callback = std::move(onAction);

    if (!confirmActionText.empty())
        popup->confirmButton->Title->SetText(confirmActionText);
    if (!cancelBtnText.empty())
        popup->cancelButton->Title->SetText(cancelBtnText);

    popup->cancelButton->leadsOut = cancelBtnText.empty();  // a button with its own text does more than cancel, so Escape must not tap it
    popup->confirmButton->leadsOut = alertType == AlertType::Ok;
    popup->cancelButton->Object().SetActive(alertType == AlertType::YesNo);
    return popup;
}

Ref<AlertPopup> AlertPopup::ShowError(std::string_view message, std::string_view buttonTerm) {
    return Show(Words::Translate("trouble_title"), message, {}, Words::Translate(buttonTerm), {}, AlertType::Ok);
}

void AlertPopup::CloseAndAnswer(bool isYes) {
    auto callback = std::move(_callback);
    Close();
    callback(isYes);
}
