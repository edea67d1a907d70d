#pragma once

#include "Engine/Text/Label.h"
#include "GameMechanics/Data/TableElementSettings.h"

// A frame around an element in the level editor. Also shows the element's name if the element itself isn't visible.
class TableViewTemplatePlaceholder : public Component {
public:
    Ref<Label> nameLabel;

    void Show(const TableElementSettings::Place& place, std::string_view name);
    void SetColour(Colour colour);
};
