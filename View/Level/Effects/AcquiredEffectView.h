#pragma once

#include "Engine/Routines/Routine.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

#include <string>
#include <vector>

class AcquiredEffect;
class BaseUserAction;

// Brings an effect that a card got during play onto the screen, when its time has come, and takes it off again at the undo.
class AcquiredEffectView {
public:
    // How things are thrown: ice and jelly, if nobody says otherwise.
    struct Way {
        float height = 60, interval = 0.25f;  // from one to the next
        std::string landingSfx = "Level/ice_generator_end";
    };

    static Ref<BaseCardEffectView> Show(const AcquiredEffect& acquired, LevelViewController& level);  // none: nothing is seen of it
    // Things jump onto the cards, one after the other, and only there become the effects that these got by the move. Where
    // nothing was thrown the effect just appears.
    static Routine ShowThrown(BaseUserAction& move, List<AcquiredEffect> acquired, std::vector<Ref<SceneObject>> thrown, TemplateRef burst,
                              LevelViewController& level, Way way);
    static void TakeBack(const AcquiredEffect& acquired, LevelViewController& level);
};
