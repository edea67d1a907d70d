#pragma once

#include "GameMechanics/TableElements/Carrier.h"
#include "View/Level/TableViewRenderer.h"

#include <vector>

// Lies above the table and holds the views of what a carrier carries, each in a holder of its own. Whoever slides the holders
// leaves the views alone: they lie where the level has them, and a card that comes back finds its place.
class RiderLayer {
public:
    struct Rider {
        const TableElement* element;
        Ref<SceneObject> holder;
    };

    void Fill(LevelViewController& level, const Carrier& carrier);
    void Add(TableViewRenderer& view);  // no matter if it isn't one of them, or is there already
    void Restack();  // cards that come back at the same time leave their holders in disorder
    void SlideTo(Vector3 shift, float duration, float delay = 0);

    const std::vector<Rider>& Riders() const { return _riders; }  // in drawing order

private:
    const Carrier* _carrier = nullptr;
    Ref<SceneObject> _layer;
    std::vector<Rider> _riders;
};
