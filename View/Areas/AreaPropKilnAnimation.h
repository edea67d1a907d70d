#pragma once

#include "View/Areas/AreaPropAnimationBase.h"

// A piece that is animated by clips, for example a lantern that is lit and then flickers.
class AreaPropKilnAnimation : public AreaPropAnimationBase {
public:
    bool vibrate = true;
    std::string spawnAnimationClip, shownAnimationClip;  // shownAnimationClip plays once the piece is built; may be empty

private:
    Tween Animate(float speed) override;
    void ShowStart() override;
    void ShowEnd() override;
};
