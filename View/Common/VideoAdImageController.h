#pragma once

#include "Engine/Images/AtlasImage.h"

// The symbol on buttons that offer something for a video. Players who own a skip-it see that instead, because they needn't watch.
class VideoAdImageController : public Component {
public:
    Ref<AtlasImage> myImage;
    void UpdateImage();  // call it whenever the button is shown

private:
    void OnEnabled() override { UpdateImage(); }
};
