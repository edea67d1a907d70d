#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Routines/Routine.h"
#include "Engine/Scene/SceneObject.h"

#include <vector>

// Spice that falls onto a card whose rank changes. It goes by itself.
class MagicAreaCardEffectView final : public Component {
public:
    std::vector<Ref<AtlasImage>> spiceImages;  // the first one falls first

private:
    void OnStarted() override { StartRoutine(PlayAnimation()); }
    void OnDisabled() override { Object().Destroy(); }  // its card has gone
    Routine PlayAnimation();
};
