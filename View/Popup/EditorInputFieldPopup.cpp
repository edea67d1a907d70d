#include "View/Popup/EditorInputFieldPopup.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(EditorInputFieldPopup, Popup, titleLabel, inputField, OnSendClicked)

void EditorInputFieldPopup::Show(std::string_view title, Callback<const std::string&> onSend, std::string_view text) {
    auto popup = FromTemplate<EditorInputFieldPopup>("UI/Popup/EditorInputFieldPopup");
    popup->_onSend = std::move(onSend);
    popup->titleLabel->SetText(title);
    popup->inputField->SetText(text);
}

void EditorInputFieldPopup::OnStart() {
    inputField->submitted.Subscribe(*this, &EditorInputFieldPopup::OnSendClicked);
    inputField->cancelled.Subscribe(*this, &EditorInputFieldPopup::Close);
    inputField->Focus();
}

void EditorInputFieldPopup::OnSendClicked() {
    auto onSend = std::move(_onSend);
    auto text = inputField->Text();
    Close();
    onSend(text);
}
