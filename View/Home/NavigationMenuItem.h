#pragma once

#include "Engine/Layout/LayoutElement.h"
#include "Utility/Event.h"
#include "View/Common/ButtonAl.h"

#include <optional>

// A tab of the main screen. The selected tab is larger and shows its name.
class NavigationMenuItem : public Component {
public:
    Ref<AtlasImage> icon;
    Ref<SceneObject> nameLabel, holder;
    Event<> clicked{"tab"};

    void OnSelected(float width, bool initial);
    void OnDeselected(float width, bool initial);
    void SetWidth(float width);

private:
    void OnClick() { clicked.Raise(); }
    bool ChangeSelection(bool isSelected, float width, bool initial);

    std::optional<bool> _isSelected;
};
