#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Popup/LogoAnimationView.h"

class LevelViewController;

// The win animation, with the coins that the player gets for the cards left in the stock. Inactive in its template. A tap fades it out and
// deactivates it again. Then the level doesn't wait for it any longer.
class WonLevelAction : public Component {
public:
    Ref<LogoAnimationView> logoAnimationView;
    Ref<SceneObject> stockRewards;  // drawn above the dimming
    TemplateRef stockCoinReward;

    Routine StartFlow(LevelViewController& level);  // ends when the animation is over or was skipped

private:
    Routine AnimateLogoFlow();
    Routine ShowStockRewards(Ref<LevelViewController> level);
    Routine FadeOut();
    void OnTap() { StartRoutine(FadeOut()); }
};
