#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Routines/Routine.h"
#include "Engine/Scene/SceneObject.h"

#include <vector>

// Spice that falls onto a card whose rank changes. Destroys itself at the end.
class MagicAreaCardEffectView final : public Component {
public:
    std::vector<Ref<AtlasImage>> spiceImages;  // in the order in which they fall

private:
    void OnStarted() override { StartRoutine(PlayAnimation()); }
    void OnDisabled() override { Object().Destroy(); }  // the card is no longer visible
    Routine PlayAnimation();
};
