#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Popup/LogoAnimationView.h"

class LevelViewController;

// The feast after the last card, while what is left in the deck pays its coins. It is switched off in its template; a tap lets
// it fade and switches it off again, and with it all that the level waits for.
class WonLevelAction : public Component {
public:
    Ref<LogoAnimationView> logoAnimationView;
    Ref<SceneObject> stockRewards;  // above the dark
    TemplateRef stockCoinReward;

    Routine StartFlow(LevelViewController& level);  // until it is over, or skipped

private:
    Routine AnimateLogoFlow();
    Routine ShowStockRewards(Ref<LevelViewController> level);
    Routine FadeOut();
    void OnTap() { StartRoutine(FadeOut()); }
};
