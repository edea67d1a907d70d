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
    bool isThere = index >= 0 && index < static_cast<int>(list->Items().size());
    Pin(isThere ? index : -1, isThere ? list->Items()[index] : std::any());
}

void PinnedRow::Pin(int index, std::any item) {
    _index = index;
    if (_index >= 0)
        for (auto& row : {top, bottom}) {
            row->Index = _index;
            row->SetData(item);
        }
    Update();
}

void PinnedRow::Update() {
    int first = list->FirstFullyVisibleIndex(), last = list->LastFullyVisibleIndex();
    top->Object().SetActive(_index >= 0 && first >= 0 && _index < first);
    bottom->Object().SetActive(_index >= 0 && last >= 0 && _index > last);
}
