#pragma once

#include "View/Level/LevelViewController.h"

// Shows a level as it looks after the deal, for the level editor. It can't be played.
class LevelPicture : public LevelViewController {
public:
    // Calls prepare after the deal and before the views are created, so that it can still change the state of the level. Throws if the
    // level can't be dealt.
    static Ref<LevelPicture> Show(LevelSettingsInput level, Ref<SceneObject> parent, FunctionRef<void(::SolitaireEngine&)> prepare);

private:
    void OnStarted() override {}
    void OnDestroyed() override {}
};
