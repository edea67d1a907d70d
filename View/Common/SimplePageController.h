#pragma once

#include "Engine/Images/AtlasImage.h"

// The dot of a page, which shows whether that page is in view.
class SimplePageController : public Component {
public:
    Ref<AtlasImage> selected, deselected;
    void Select() { Show(true); }
    void Deselect() { Show(false); }

private:
    void Show(bool isSelected);
};
