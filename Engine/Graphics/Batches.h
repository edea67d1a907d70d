#pragma once

#include "Utility/Vector.h"

#include <cstdint>
#include <initializer_list>
#include <vector>

// Gathers what can be drawn in one call. Pieces that need another texture or program start a new batch, but what lies
// elsewhere on the screen may still join an earlier one: order only counts where pieces overlap.
class Batches {
public:
    // Kinds that differ can't share a batch.
    struct Batch {
        uint64_t kind;
        std::vector<uint32_t> pieces;
    };

    void Start(Vector2 screenSize);
    // Its own kind comes first, then dearer ones that can draw it too: a small piece rather joins a batch of theirs than to
    // begin one of its own.
    void Add(uint32_t piece, const Rect& bounds, std::initializer_list<uint64_t> kinds);

    size_t Count() const { return _count; }
    const Batch& operator[](size_t index) const { return _batches[index]; }

private:
    size_t Find(size_t from, uint64_t kind) const;

    std::vector<Batch> _batches;  // never shrinks, so that no frame allocates
    size_t _count = 0;

    // For each place on the screen the last batch that draws there.
    std::vector<int> _last;
    int _columns = 0, _rows = 0;
};
