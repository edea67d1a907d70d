#pragma once

#include "Engine/Lists/Spool.h"

// Keeps a row of a list in sight: as soon as it isn't fully in view, a copy sticks to the list's top or bottom. The copies
// are rows of the same kind that lie over the ends of the list.
class PinnedRow : public Component {
public:
    Ref<Spool> list;
    Ref<SpoolRenderer> top, bottom;

    // Both after the list has got its items, and again when the row has changed.
    void Pin(int index);  // -1: none
    void Pin(int index, std::any item);  // one that the list lacks there
    void PinMe();         // whoever plays here, in a list of players; none if they aren't in it

private:
    void OnCreated() override { Update(); }
    void OnLateUpdate() override { Update(); }
    void Update();

    int _index = -1;
};
