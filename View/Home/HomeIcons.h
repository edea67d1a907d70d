#pragma once

#include "Engine/Scene/SceneObject.h"

class ScrollRect;

// The icons of events and offers in the two columns beside the room (HomeButtons.h). If the left column is full, its last icons continue in
// the right one, below the offers. So look for an icon here, and not in one of the columns.
class HomeIcons : public Component {
public:
    void CreateAll();
    // Returns the icons that have this component, in the order of HomeButtons.h. Skips inactive icons unless withInactive is set.
    template <class Icon>
    std::vector<Ref<Icon>> FindAll(bool withInactive = false) const;
    Ref<SceneObject> Find(std::string_view name) const;  // also finds an inactive icon; empty if there is none with this name
    bool IsOnTheRight(const SceneObject& icon) const;

private:
    void OnLayout() override;

    Ref<ScrollRect> leftColumn, rightColumn;
    // The icons of LeftHomeButton, also those that are shown in the right column, and the icons of RightHomeButton.
    std::vector<Ref<SceneObject>> _eventIcons, _offerIcons;
};

template <class Icon>
std::vector<Ref<Icon>> HomeIcons::FindAll(bool withInactive) const {
    std::vector<Ref<Icon>> found;
    for (auto* icons : {&_eventIcons, &_offerIcons})
        for (auto& icon : *icons) {
            auto component = icon->Find<Icon>();
            if (component && (withInactive || icon->IsActive()))
                found.push_back(component);
        }
    return found;
}
