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

    // Where there is no such event, it names the coins that the win brings beside the usual ones.
    static Ref<BonusRewardTooltip> Show(const SceneObject& target, TooltipPosition position, int64_t coins = 0);

private:
    void ShowEvents(int64_t coins);
};

// One of these events.
class BonusRewardTooltipSingleContainer : public Component {
public:
    Ref<Label> lblMultiplier;
    Ref<AtlasImage> icon;
};
