#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "View/Tooltips/TooltipPopup.h"

// Shows the multiplier of the next level, and the events whose points it multiplies: those in which the player takes part (BonusEvent).
class BonusRewardTooltip : public TooltipPopup {
public:
    Ref<Label> lblMultiplier;
    Ref<AtlasImage> background;
    Ref<SceneObject> eventsHolder;
    TemplateRef eventTemplate;

    // coins: what the win pays in addition. Only shown if there is no such event.
    static Ref<BonusRewardTooltip> Show(const SceneObject& target, TooltipPosition position, int64_t coins = 0);

private:
    void ShowEvents(int64_t coins);
};

// One of these events, with its multiplier.
class BonusRewardTooltipSingleContainer : public Component {
public:
    Ref<Label> lblMultiplier;
    Ref<AtlasImage> icon;
};
