#pragma once

#include "Engine/Images/AtlasImage.h"

// The symbol on buttons that offer something for watching a video. Players who own a skip-it, which replaces watching, see the symbol of
// the skip-it.
class VideoAdImageController : public Component {
public:
    Ref<AtlasImage> myImage;
    void UpdateImage();  // call it whenever the button is shown

private:
    void OnEnabled() override { UpdateImage(); }
};
