#include "View/LevelEditor/TableViewTemplatePlaceholder.h"

#include "Engine/Images/RawImage.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(TableViewTemplatePlaceholder, Component, nameLabel)

void TableViewTemplatePlaceholder::Show(const TableElementSettings::Place& place, std::string_view name) {
    Object().SetLocalPosition(place.position);
    Object().SetLocalDegrees(place.rotation);
    Object().SetSize(place.size);
    nameLabel->SetText(name);
}

void TableViewTemplatePlaceholder::SetColour(Colour colour) {
    for (auto& edge : Object().FindAllInSubtree<RawImage>())
        edge->colour = colour;
}
