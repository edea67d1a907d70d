#pragma once

#include "Engine/Routines/Routine.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

#include <vector>

class AcquiredEffect;
class BaseUserAction;

// Brings an effect that a card got during play onto the screen, when its time has come, and takes it off again at the undo.
class AcquiredEffectView {
public:
    static Ref<BaseCardEffectView> Show(const AcquiredEffect& acquired, LevelViewController& level);  // none: nothing is seen of it
    // Things jump onto the cards, one after the other, and only there become the effects that these got by the move. Where
    // nothing was thrown the effect just appears.
    static Routine ShowThrown(BaseUserAction& move, List<AcquiredEffect> acquired, std::vector<Ref<SceneObject>> thrown, TemplateRef burst,
                              LevelViewController& level);
    static void TakeBack(const AcquiredEffect& acquired, LevelViewController& level);
};
