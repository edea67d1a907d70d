#pragma once

#include "View/Level/LevelViewController.h"

// A level as it lies when all has been dealt. Nobody plays it: for whoever lays levels out, or looks at many.
class LevelPicture : public LevelViewController {
public:
    // Throws when the level can't be dealt. The rules may be told before they are drawn.
    static Ref<LevelPicture> Show(LevelSettingsInput level, Ref<SceneObject> parent, FunctionRef<void(::SolitaireEngine&)> prepare);

private:
    void OnStarted() override {}
    void OnDestroyed() override {}
};
