#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Input/TouchHandler.h"
#include "Engine/Text/Label.h"
#include "View/Tooltips/TooltipPopup.h"

// A bubble with a text:
//
//     TooltipMessagePopup::Show(boosterButton->Object(), TooltipPosition::Top, Words::Translate("Boosters/booster_locked_description"));
//
class TooltipMessagePopup : public TooltipPopup {
public:
    Ref<AtlasImage> background;  // small, wide or high, as the text needs it
    Ref<Label> message;

    static Ref<TooltipMessagePopup> Show(const SceneObject& target, TooltipPosition position, std::string_view text);
    // With colours and sizes, as in "<color=#FF0000>". Never for what players wrote.
    static Ref<TooltipMessagePopup> ShowMarkup(const SceneObject& target, TooltipPosition position, std::string_view text);

private:
    static Ref<TooltipMessagePopup> Make();
    void Say(std::string_view text);
};

// Gives anything that can be tapped a bubble that explains it.
class TooltipTarget : public Component, public TouchHandler {
public:
    Ref<SceneObject> targetTransform;  // what is pointed at; none: the object itself
    TooltipPosition targetPosition = TooltipPosition::Top;
    std::string locTerm;
    std::vector<std::string> LocPlaceholders;

private:
    void OnClick(const Touch& touch) override;
};
