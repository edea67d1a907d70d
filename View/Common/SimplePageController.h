#pragma once

#include "Engine/Images/AtlasImage.h"

// A dot that tells whether its page is the one in view.
class SimplePageController : public Component {
public:
    Ref<AtlasImage> selected, deselected;
    void Select() { Show(true); }
    void Deselect() { Show(false); }

private:
    void Show(bool isSelected);
};
