#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "View/Tooltips/TooltipPopup.h"

// Shows the multiplier for the rewards of the next level. Also lists the events of the player whose points are multiplied (BonusEvent).
class BonusRewardTooltip : public TooltipPopup {
public:
    Ref<Label> lblMultiplier;
    Ref<AtlasImage> background;
    Ref<SceneObject> eventsHolder;
    TemplateRef eventTemplate;

    // coins: extra coins for winning the level. Only shown if the player takes part in no event whose points are multiplied.
    static Ref<BonusRewardTooltip> Show(const SceneObject& target, TooltipPosition position, int64_t coins = 0);

private:
    void ShowEvents(int64_t extraCoins);
};

// Shows one of the events in BonusRewardTooltip, with its multiplier.
class BonusRewardTooltipSingleContainer : public Component {
public:
    Ref<Label> lblMultiplier;
    Ref<AtlasImage> icon;
};
