#pragma once

#include "View/Areas/AreaPropAnimationBase.h"

// A piece with an animation that somebody drew: a lantern that is lit and then flickers.
class AreaPropKilnAnimation : public AreaPropAnimationBase {
public:
    bool vibrate = true;
    std::string spawnAnimationClip, shownAnimationClip;  // the second while it stands; may be none

private:
    Tween Animate(float speed) override;
    void ShowStart() override;
    void ShowEnd() override;
};
