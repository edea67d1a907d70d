#pragma once

#include "Engine/Images/AtlasImage.h"

// A tab that shows whether it is chosen.
class TabButton : public Component {
public:
    Ref<AtlasImage> myImage;
    std::string normalStateSprite, selectedStateSprite;
    void Select() { myImage->SetSprite(selectedStateSprite); }
    void Deselect() { myImage->SetSprite(normalStateSprite); }
};
