#include "View/Home/HomeIcons.h"

#include "Engine/Layout/RowLayout.h"
#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"
#include "Utility/Registrations.h"
#include "View/Home/HomeButtons.h"
#include "View/LiveEvents/EventIcon.h"

#include <algorithm>

COMPONENT(HomeIcons, Component, leftColumn, rightColumn)

using Icons = std::vector<Ref<SceneObject>>;

template <class Names>
static Icons CreateIcons(const ScrollRect& column) {
    Icons icons;
    for (auto name : EnumeratorNames<Names>()) {
        auto path = Compose("UI/HomeScreen/Buttons/", WithoutScope(name));
        Guard(path, [&] { icons.push_back(SceneObject::FromTemplate(path, column.content)); });
    }
    return icons;
}

void HomeIcons::CreateAll() {
    _eventIcons = CreateIcons<LeftHomeButton>(*leftColumn);
    _offerIcons = CreateIcons<RightHomeButton>(*rightColumn);
}

Ref<SceneObject> HomeIcons::Find(std::string_view name) const {
    for (auto* icons : {&_eventIcons, &_offerIcons})
        for (auto& icon : *icons)
            if (icon->Name() == name)
                return icon;
    return {};
}

bool HomeIcons::IsOnTheRight(const SceneObject& icon) const { return icon.IsDescendantOf(*rightColumn->content); }

// ---- Columns

static int CountActive(const Icons& icons) {
    return static_cast<int>(std::ranges::count_if(icons, [](auto& icon) { return icon->IsActiveSelf(); }));
}

// Returns how many icons of this height fit into the column, so that it needn't be scrolled.
static int CountPlaces(const ScrollRect& column, float iconHeight) {
    auto layout = column.content->Get<RowLayout>();
    float availableHeight = column.ViewLength() - layout->padding.top - layout->padding.bottom;
    return static_cast<int>((availableHeight + layout->spacing) / (iconHeight + layout->spacing));
}

static bool IsReceivingPoints(const SceneObject& icon) {
    auto event = icon.Find<EventIcon>();
    return event && event->IsReceiving();
}

// The icons of events are in the column left of the room. If there are too many, shows the last ones in the right column, below the offers.
// Checks this in each frame, because events end and offers begin while the player is at home, and the window may change its size. An icon
// to which points are flying moves to the other column only after they have arrived.
void HomeIcons::OnLayout() {
    if (_eventIcons.empty())
        return;

    float iconHeight = _eventIcons.front()->Size().y;
    int activeIcons = CountActive(_eventIcons);
    int iconsWithoutPlace = std::max(0, activeIcons - CountPlaces(*leftColumn, iconHeight));
    int freePlacesRight = std::max(0, CountPlaces(*rightColumn, iconHeight) - CountActive(_offerIcons));
    int iconsOnTheLeft = activeIcons - std::min(iconsWithoutPlace, freePlacesRight);

    int index = 0;  // among the active icons
    bool hasMoved = false;
    for (auto& icon : _eventIcons) {
        if (!icon->IsActiveSelf())
            continue;

        auto& column = index < iconsOnTheLeft ? leftColumn->content : rightColumn->content;
        ++index;
        if (icon->Parent() == column || IsReceivingPoints(*icon))
            continue;
        icon->SetParent(column, Keep::LocalPose);
        hasMoved = true;
    }

    if (hasMoved)
        for (auto& icon : _eventIcons)
            icon->MoveToFront();  // to the end of its column, so that the events keep their order and come after the offers
}
