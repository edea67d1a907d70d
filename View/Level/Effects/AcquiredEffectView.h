#pragma once

#include "View/Level/Effects/BaseCardEffectView.h"

class AcquiredEffect;

// Brings an effect that a card got during play onto the screen, when its time has come, and takes it off again at the undo.
class AcquiredEffectView {
public:
    static Ref<BaseCardEffectView> Show(const AcquiredEffect& acquired, LevelViewController& level);  // none: nothing is seen of it
    static void TakeBack(const AcquiredEffect& acquired, LevelViewController& level);
};
