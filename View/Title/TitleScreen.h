#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Utility/Event.h"

// The title screen. A needle that sews along the chalk drawing of the Play button shows the progress of loading. Then the button itself
// appears.
class TitleScreen : public Component {
public:
    Event<> play{"play"};

    // `progress` is from 0 to 1. The thread that shows it always ends after a whole stitch.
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
