#pragma once

#include "Engine/Routines/Routine.h"
#include "Engine/Templates/Template.h"
#include "View/Level/Effects/BaseCardEffectView.h"

#include <string>
#include <vector>

class AcquiredEffect;
class BaseUserAction;

// Shows an effect that a card has got during play, and removes it again for an undo.
class AcquiredEffectView {
public:
    // How objects are thrown onto cards. The defaults are those of ice and jelly.
    struct ThrowStyle {
        float height = 60, interval = 0.25f;  // interval: seconds between two objects
        std::string landingSfx = "Level/ice_generator_end";
    };

    static Ref<BaseCardEffectView> Show(const AcquiredEffect& acquired, LevelViewController& level);  // empty if the effect isn't visible
    static Routine AnimateThrownObjects(BaseUserAction& move, List<AcquiredEffect> newEffects, std::vector<Ref<SceneObject>> objects,
                                        TemplateRef burst, LevelViewController& level, ThrowStyle style);
    static void ShowUndo(const AcquiredEffect& acquired, LevelViewController& level);
};
