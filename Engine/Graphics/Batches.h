#pragma once

#include "Utility/Vector.h"

#include <cstdint>
#include <initializer_list>
#include <vector>

// Groups the pieces of a DrawList into batches, so that each batch needs only one draw call. A piece joins an earlier batch of the same
// kind, unless a later batch draws something at the same place: the order only matters where pieces overlap.
class Batches {
public:
    // `kind` contains everything that the pieces of a batch must have in common, such as texture and shader.
    struct Batch {
        uint64_t kind;
        std::vector<uint32_t> pieces;
    };

    void Start(Vector2 screenSize);
    // Adds a piece. The first of `kinds` is the piece's own kind. The other kinds can draw the piece, too, but with a slower shader.
    void Add(uint32_t piece, const Rect& bounds, std::initializer_list<uint64_t> kinds);

    size_t Count() const { return _count; }
    const Batch& operator[](size_t index) const { return _batches[index]; }

private:
    // Returns the first batch of this kind from this index on, or Count() if there is none.
    size_t FindBatch(size_t firstIndex, uint64_t kind) const;

    std::vector<Batch> _batches;  // never shrinks, to avoid allocations in every frame
    size_t _count = 0;

    // For each cell of a grid over the screen, the last batch that draws in this cell, or -1.
    std::vector<int> _lastBatches;
    int _columns = 0, _rows = 0;
};
