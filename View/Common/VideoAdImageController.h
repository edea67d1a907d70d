#pragma once

#include "Engine/Images/AtlasImage.h"

// On buttons that offer something for a video: who owns a skip-it needn't watch.
class VideoAdImageController : public Component {
public:
    Ref<AtlasImage> myImage;
    void UpdateImage();  // whenever the button is shown

private:
    void OnEnabled() override { UpdateImage(); }
};
