#include "View/Leaderboards/PinnedRow.h"

#include "Engine/Templates/ComponentTable.h"
#include "Records/User/User.h"

#include <algorithm>

COMPONENT(PinnedRow, Component, list, top, bottom)

void PinnedRow::PinMe() {
    auto& items = list->Items();
    auto isMe = [](auto& item) {
        auto* player = std::any_cast<const LeaderboardUser*>(&item);
        return player && (*player)->userMsg.IsMe();
    };
    auto myItem = std::find_if(items.begin(), items.end(), isMe);
    Pin(myItem == items.end() ? -1 : static_cast<int>(myItem - items.begin()));
}

void PinnedRow::Pin(int index) {
    bool isInList = index >= 0 && index < static_cast<int>(list->Items().size());
    if (isInList)
        Pin(index, list->Items()[index]);
    else
        Pin(-1, std::any());
}

// Keeps this row visible. If the index is -1, no row is pinned.
void PinnedRow::Pin(int index, std::any item) {
    _index = index;
    if (_index >= 0) {
        for (auto& row : {top, bottom}) {
            row->Index = _index;
            row->SetData(item);
        }
    }
    Update();
}

// Shows a copy of the row at the upper or lower edge of the list while the row itself is scrolled out of view.
void PinnedRow::Update() {
    int firstVisible = list->FirstFullyVisibleIndex();
    int lastVisible = list->LastFullyVisibleIndex();
    bool isAbove = _index >= 0 && firstVisible >= 0 && _index < firstVisible;
    bool isBelow = _index >= 0 && lastVisible >= 0 && _index > lastVisible;
    top->Object().SetActive(isAbove);
    bottom->Object().SetActive(isBelow);
}
