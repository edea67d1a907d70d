#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "Records/Rewards/Reward.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"

class DailyBonusDayRenderer;
class DailyBonusMilestoneRenderer;

// Shows the gifts of a week, of which the player can collect today's, and a bar that grows with each collected day. Before calling Show(),
// check that there is a gift today.
class DailyBonusPopup : public Popup, public IHandleCollectionRewards {
public:
    std::vector<Ref<DailyBonusDayRenderer>> dayRenderers;
    Ref<Slider> slider;
    Ref<SceneObject> milestonesHolder, flyingInputParticle;
    TemplateRef dailyMilestoneMould, flyParticle;
    Ref<RawImage> milestoneFlow;  // dims all but the gift that opens
    Ref<ButtonAl> btnClaim;
    Ref<SceneObject> btnClaimHolder, btnClose, timerHolder;
    Ref<Label> lblTime;

    static Ref<DailyBonusPopup> Show();

private:
    void Initialize();
    void ShowTime();
    void OnBtnClaimClicked();
    Routine ClaimAndShowControls();
    Routine ClaimFlow();
    Routine FlySpark(Ref<SceneObject> from);
    Routine OpenMilestone(Ref<DailyBonusMilestoneRenderer> milestone, Rewards rewards);
    void ShowRemainingControls();

    std::vector<Ref<DailyBonusMilestoneRenderer>> _dailyBonusMilestoneRenderers;
};
