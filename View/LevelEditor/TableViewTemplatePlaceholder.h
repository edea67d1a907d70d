#pragma once

#include "Engine/Text/Label.h"
#include "GameMechanics/Data/TableElementSettings.h"

// A frame around something in the level editor, with its name where there is nothing else to see of it.
class TableViewTemplatePlaceholder : public Component {
public:
    Ref<Label> nameLabel;

    void Show(const TableElementSettings::Place& place, std::string_view name);
    void SetColour(Colour colour);
};
