#include "View/Tooltips/TooltipMessagePopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Haptics/VibrationManager.h"
#include "Utility/Text/StringExtensions.h"

COMPONENT(TooltipMessagePopup, TooltipPopup, background, message)
COMPONENT(TooltipTarget, Component, targetTransform, targetPosition, locTerm, LocPlaceholders)

Ref<TooltipMessagePopup> TooltipMessagePopup::Show(const SceneObject& target, TooltipPosition position, std::string_view text) {
    auto tooltip = Make();
    tooltip->SetMessage(text);
    tooltip->ShowInternal(target, position);
    return tooltip;
}

Ref<TooltipMessagePopup> TooltipMessagePopup::ShowMarkup(const SceneObject& target, TooltipPosition position, std::string_view text) {
    auto tooltip = Make();
    tooltip->message->hasMarkup = true;
    tooltip->SetMessage(text);
    tooltip->ShowInternal(target, position);
    return tooltip;
}

Ref<TooltipMessagePopup> TooltipMessagePopup::Make() {
    return TooltipOverlay::Instance().Show("UI/Popup/TooltipPopup")->Object().Get<TooltipMessagePopup>();
}

// Shows the text in a tooltip that is as small as possible.
void TooltipMessagePopup::SetMessage(std::string_view text) {
    message->SetText(text);

    // Use the first sprite in which the text doesn't have to shrink.
    for (auto* sprite : {"tooltip_message", "tooltip_message_wide", "tooltip_message_high"}) {
        background->SetSprite(sprite);
        background->SetNativeSize();
        bool isTextInFullSize = message->Layout().FontSize() >= message->size;
        if (isTextInFullSize)
            break;
    }
}

void TooltipTarget::OnClick(const Touch& touch) {
    auto text = Words::Translate(locTerm);
    if (!LocPlaceholders.empty())
        text = StringExtensions::SwapPlaceholders(text, LocPlaceholders);

    VibrationManager::Vibrate();
    TooltipMessagePopup::Show(targetTransform ? *targetTransform : Object(), targetPosition, text);
}
