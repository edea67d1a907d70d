#pragma once

#include "GameMechanics/TableElements/Carrier.h"
#include "View/Level/TableViewRenderer.h"

#include <vector>

// A layer above the table for the views of all elements that a Carrier, such as a belt, moves along (its riders). Each view is in a holder
// of its own, and SlideTo() moves only the holders. The views keep the positions of the level file, so a card that an undo brings back
// finds its place.
class RiderLayer {
public:
    struct Rider {
        const TableElement* element;
        Ref<SceneObject> holder;
    };

    void Fill(LevelViewController& level, const Carrier& carrier);
    void Add(TableViewRenderer& view);  // does nothing if the carrier doesn't carry this element, or if its view is already here
    void RestoreDrawingOrder();  // restores the drawing order, which is wrong after several cards have returned at the same time
    void SlideTo(Vector3 shift, float duration, float delay = 0);

    const std::vector<Rider>& Riders() const { return _riders; }  // in drawing order

private:
    const Carrier* _carrier = nullptr;
    Ref<SceneObject> _layer;
    std::vector<Rider> _riders;
};
