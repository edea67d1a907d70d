#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

// A tab that shows whether it is selected.
class TabButton : public Component {
public:
    Ref<AtlasImage> myImage;
    Ref<Label> myName;
    std::string normalStateSprite, selectedStateSprite;
    void Select() { Show(selectedStateSprite, "secondButton"); }
    void Deselect() { Show(normalStateSprite, "headingOnColour"); }

private:
    void Show(const std::string& sprite, const std::string& style) {
        myImage->SetSprite(sprite);
        myName->style = style;
    }
};
