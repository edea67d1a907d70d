#include "Engine/Graphics/Skyline.h"

#include <algorithm>
#include <climits>

bool Skyline::Place(int width, int height, int& x, int& y) {
    size_t best = _steps.size();
    int bestBottom = INT_MAX;
    for (size_t i = 0; i < _steps.size(); ++i)
        if (int top = TopFor(i, width); top >= 0 && top + height <= _height && top + height < bestBottom) {
            best = i;
            bestBottom = top + height;
        }
    if (best == _steps.size())
        return false;
    x = _steps[best].x;
    y = bestBottom - height;
    Cover(best, width, bestBottom);
    return true;
}

// Returns the y at which a rectangle of this width can be placed if its left edge is at this step, or -1 if the rectangle is too wide.
int Skyline::TopFor(size_t step, int width) const {
    if (_steps[step].x + width > _width)
        return -1;
    int top = 0;
    for (int covered = 0; covered < width; covered += _steps[step++].width)
        top = std::max(top, _steps[step].y);
    return top;
}

void Skyline::Cover(size_t step, int width, int bottom) {
    Step added{_steps[step].x, width, bottom};
    for (int left = width; left > 0;) {
        int part = std::min(left, _steps[step].width);
        left -= part;
        _steps[step].x += part;
        _steps[step].width -= part;
        if (_steps[step].width == 0)
            _steps.erase(_steps.begin() + static_cast<std::ptrdiff_t>(step));
    }
    _steps.insert(_steps.begin() + static_cast<std::ptrdiff_t>(step), added);
}
