#include "Engine/Graphics/Batches.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float CellSize = 40;
constexpr float SmallArea = 250 * 250;
}  // namespace

void Batches::Start(Vector2 screenSize) {
    _count = 0;
    _columns = std::max(1, static_cast<int>(std::ceil(screenSize.x / CellSize)));
    _rows = std::max(1, static_cast<int>(std::ceil(screenSize.y / CellSize)));
    _last.assign(static_cast<size_t>(_columns) * _rows, -1);
}

size_t Batches::Find(size_t from, uint64_t kind) const {
    while (from < _count && _batches[from].kind != kind)
        ++from;
    return from;
}

void Batches::Add(uint32_t piece, const Rect& bounds, std::initializer_list<uint64_t> kinds) {
    int left = std::max(0, static_cast<int>(std::floor(bounds.min.x / CellSize)));
    int right = std::min(_columns - 1, static_cast<int>(std::floor(bounds.max.x / CellSize)));
    int bottom = std::max(0, static_cast<int>(std::floor(bounds.min.y / CellSize)));
    int top = std::min(_rows - 1, static_cast<int>(std::floor(bounds.max.y / CellSize)));
    if (left > right || bottom > top)
        return;  // off the screen

    int below = -1;
    for (int y = bottom; y <= top; ++y)
        for (int x = left; x <= right; ++x)
            below = std::max(below, _last[y * _columns + x]);

    bool isSmall = bounds.Size().x * bounds.Size().y < SmallArea;
    size_t batch = _count;
    for (auto* kind = kinds.begin(); batch == _count && kind != kinds.end() && (kind == kinds.begin() || isSmall); ++kind)
        batch = Find(std::max(below, 0), *kind);
    if (batch == _count) {
        if (_count == _batches.size())
            _batches.emplace_back();
        _batches[_count].kind = *kinds.begin();
        _batches[_count++].pieces.clear();
    }
    _batches[batch].pieces.push_back(piece);
    for (int y = bottom; y <= top; ++y)
        std::fill_n(&_last[y * _columns + left], right - left + 1, static_cast<int>(batch));
}
