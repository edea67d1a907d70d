#pragma once

#include "Engine/Lists/Spool.h"

// Keeps a row of a list visible. While the row isn't fully in view, a copy of it lies over the top or the bottom of the list. The
// copies, `top` and `bottom`, use the same template as the rows.
class PinnedRow : public Component {
public:
    Ref<Spool> list;
    Ref<SpoolRenderer> top, bottom;

    // Call one of these functions after the list has got its items, and again when the row has changed.
    void Pin(int index);  // -1: none
    void Pin(int index, std::any item);  // for an item that isn't in the list
    void PinMe();         // pins the player's own row in a list of players, if there is one

private:
    void OnCreated() override { Update(); }
    void OnLateUpdate() override { Update(); }
    void Update();

    int _index = -1;
};
