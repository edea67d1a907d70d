#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "View/Tooltips/TooltipPopup.h"

// Says how much everything counts in the next level, and what that is: the events in which the player takes part (BonusEvent).
class BonusRewardTooltip : public TooltipPopup {
public:
    Ref<Label> lblMultiplier;
    Ref<AtlasImage> background;
    Ref<SceneObject> eventsHolder;
    TemplateRef eventTemplate;

    static Ref<BonusRewardTooltip> Show(const SceneObject& target, TooltipPosition position);

private:
    void ShowEvents();
};

// One of these events.
class BonusRewardTooltipSingleContainer : public Component {
public:
    Ref<Label> lblMultiplier;
    Ref<AtlasImage> icon;
};
