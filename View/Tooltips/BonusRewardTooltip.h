#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Tooltips/TooltipPopup.h"

// Says how much everything counts in the next level, and what that is: the events in which the player takes part.
class BonusRewardTooltip : public TooltipPopup {
public:
    Ref<Label> lblMultiplier;
    Ref<AtlasImage> background;
    Ref<SceneObject> cupHolder, perfumeEventHolder, cookieRushHolder, gardenLeagueHolder, kittyHolder, teamBattleHolder, luckyGuessHolder,
        blackJackHolder, battlePassHolder;

    Ref<SceneObject> hiddenGardenHolder, happyMealHolder;
    Ref<SceneObject> eventsHolder;  // all of them

    static Ref<BonusRewardTooltip> Show(const SceneObject& target, TooltipPosition position);

private:
    void ShowEvents();
};

// One of these events. Where hard levels count no more than others, only a running bonus does.
class BonusRewardTooltipSingleContainer : public Component {
public:
    Ref<Label> lblMultiplier;
    bool impactOnlyWithRewardBonus = false;

private:
    void OnCreated() override;
};
