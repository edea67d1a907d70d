#include "View/Tooltips/TooltipMessagePopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Haptics/VibrationManager.h"
#include "Utility/Text/StringExtensions.h"

COMPONENT(TooltipMessagePopup, TooltipPopup, background, message)
COMPONENT(TooltipTarget, Component, targetTransform, targetPosition, locTerm, LocPlaceholders)

Ref<TooltipMessagePopup> TooltipMessagePopup::Show(const SceneObject& target, TooltipPosition position, std::string_view text) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/TooltipPopup")->Object().Get<TooltipMessagePopup>();
    tooltip->message->SetText(text);
    for (auto* sprite : {"tooltip_message", "tooltip_message_wide", "tooltip_message_high"}) {
        tooltip->background->SetSprite(sprite);
        tooltip->background->SetNativeSize();
        if (tooltip->message->Layout().FontSize() >= tooltip->message->size)
            break;
    }
    tooltip->ShowInternal(target, position);
    return tooltip;
}

void TooltipTarget::OnClick(const Touch& touch) {
    auto text = Words::Translate(locTerm);
    if (!LocPlaceholders.empty())
        text = StringExtensions::SwapPlaceholders(text, LocPlaceholders);
    VibrationManager::Vibrate();
    TooltipMessagePopup::Show(targetTransform ? *targetTransform : Object(), targetPosition, text);
}
