#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Utility/Event.h"

// The first picture: while the game gets ready, a needle sews the Play button that is still chalk.
class TitleScreen : public Component {
public:
    Event<> play{"play"};

    // 0 to 1; the thread is cut off after a whole stitch.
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
