#pragma once

#include "Engine/Images/AtlasImage.h"

// A broom that sweeps across the table and raises dust.
class BroomViewRenderer : public Component {
public:
    Ref<AtlasImage> broomImage, dustImage;

    Routine Sweep(float screenWidth, float height);  // height: y of the cards that are swept away

private:
    Routine RaiseDust();
};
