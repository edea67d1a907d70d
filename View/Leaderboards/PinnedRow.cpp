#include "View/Leaderboards/PinnedRow.h"

#include "Engine/Templates/ComponentTable.h"
#include "Records/User/User.h"

#include <algorithm>

COMPONENT(PinnedRow, Component, list, top, bottom)

void PinnedRow::PinMe() {
    auto& items = list->Items();
    auto me = std::find_if(items.begin(), items.end(), [](auto& item) {
        auto* player = std::any_cast<const LeaderboardUser*>(&item);
        return player && (*player)->userMsg.IsMe();
    });
    Pin(me == items.end() ? -1 : static_cast<int>(me - items.begin()));
}

void PinnedRow::Pin(int index) {
    _index = index >= 0 && index < static_cast<int>(list->Items().size()) ? index : -1;
    if (_index >= 0)
        for (auto& row : {top, bottom}) {
            row->Index = _index;
            row->SetData(list->Items()[_index]);
        }
    Update();
}

void PinnedRow::Update() {
    int first = list->FirstFullyVisibleIndex(), last = list->LastFullyVisibleIndex();
    top->Object().SetActive(_index >= 0 && first >= 0 && _index < first);
    bottom->Object().SetActive(_index >= 0 && last >= 0 && _index > last);
}
