#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Input/TouchHandler.h"
#include "Engine/Text/Label.h"
#include "View/Tooltips/TooltipPopup.h"

// A tooltip with a text:
//
//     TooltipMessagePopup::Show(boosterButton->Object(), TooltipPosition::Top, Words::Translate("Boosters/booster_locked_description"));
//
class TooltipMessagePopup : public TooltipPopup {
public:
    Ref<AtlasImage> background;  // small, wide or high, depending on the text
    Ref<Label> message;

    static Ref<TooltipMessagePopup> Show(const SceneObject& target, TooltipPosition position, std::string_view text);
    // The text may contain markup for colours and sizes, such as "<color=#FF0000>". Never use it for text that players have written.
    static Ref<TooltipMessagePopup> ShowMarkup(const SceneObject& target, TooltipPosition position, std::string_view text);

private:
    static Ref<TooltipMessagePopup> Make();
    void SetMessage(std::string_view text);
};

// Shows a tooltip when the player taps its object.
class TooltipTarget : public Component, public TouchHandler {
public:
    Ref<SceneObject> targetTransform;  // what the tooltip points at; if empty, the object itself
    TooltipPosition targetPosition = TooltipPosition::Top;
    std::string locTerm;
    std::vector<std::string> LocPlaceholders;

private:
    void OnClick(const Touch& touch) override;
};
