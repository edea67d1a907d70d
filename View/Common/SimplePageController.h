#pragma once

#include "Engine/Images/AtlasImage.h"

// A dot that stands for one of several pages, and shows whether this page is in view.
class SimplePageController : public Component {
public:
    Ref<AtlasImage> selected, deselected;
    void Select() { Show(true); }
    void Deselect() { Show(false); }

private:
    void Show(bool isSelected);
};
