#pragma once

#include "Engine/Images/AtlasImage.h"

// The broom on its way over the table, with the dust that it raises.
class BroomViewRenderer : public Component {
public:
    Ref<AtlasImage> broomImage, dustImage;

    Routine Sweep(float screenWidth, float height);  // where the cards lie

private:
    Routine RaiseDust();
};
