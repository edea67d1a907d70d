#pragma once

#include "Engine/Scene/SceneObject.h"
#include "View/Level/Popup/LogoAnimationView.h"

// The feast after the last card. It is switched off in its template; a tap switches it off again, and with it the routine that
// the level waits for.
class WonLevelAction : public Component {
public:
    Ref<LogoAnimationView> logoAnimationView;

    Routine StartFlow();  // until it is over, or skipped

private:
    Routine AnimateLogoFlow();
    void OnTap() { Object().SetActive(false); }
};
