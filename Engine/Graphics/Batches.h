#pragma once

#include "Utility/Vector.h"

#include <cstdint>
#include <initializer_list>
#include <vector>

// Groups the pieces of a frame into batches, so that each batch needs only one draw call. A piece joins an earlier batch of its kind,
// unless a later batch has drawn something at the same place: order only matters where pieces overlap.
class Batches {
public:
    // `kind` contains everything that the pieces of a batch must have in common, such as texture and shader.
    struct Batch {
        uint64_t kind;
        std::vector<uint32_t> pieces;
    };

    void Start(Vector2 screenSize);
    // Adds a piece. `kinds` begins with its own kind. The others are slower kinds that can draw it, too: a small piece joins one of
    // their batches rather than starting a new one.
    void Add(uint32_t piece, const Rect& bounds, std::initializer_list<uint64_t> kinds);

    size_t Count() const { return _count; }
    const Batch& operator[](size_t index) const { return _batches[index]; }

private:
    size_t Find(size_t from, uint64_t kind) const;

    std::vector<Batch> _batches;  // never shrinks, to avoid allocations in every frame
    size_t _count = 0;

    // The last batch that draws in each cell of the screen, or -1.
    std::vector<int> _last;
    int _columns = 0, _rows = 0;
};
