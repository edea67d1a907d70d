#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Utility/Event.h"

// The title screen. While the game loads, a needle sews the Play button, which is only drawn in chalk until then.
class TitleScreen : public Component {
public:
    Event<> play{"play"};

    // From 0 to 1. The thread always ends after a whole stitch.
    void ShowProgress(float progress);
    void ShowPlayButton();

private:
    void OnStarted() override;
    void OnPlayClicked() { play.Raise(); }
    Routine FlyMoth(Ref<SceneObject> moth);

public:
    Ref<SceneObject> playButton, loading, needle, glow;
    Ref<AtlasImage> thread;
    std::vector<Ref<SceneObject>> moths;
};
