#include "Engine/Graphics/Skyline.h"

#include <algorithm>
#include <climits>

// Puts a rectangle where its lower edge is highest, so that the page fills up evenly. y grows downwards.
bool Skyline::Place(int width, int height, int& x, int& y) {
    size_t bestStep = _steps.size();
    int bestBottom = INT_MAX;
    for (size_t i = 0; i < _steps.size(); ++i) {
        int top = FindTop(i, width);
        if (top < 0)  // too wide here
            continue;

        int bottom = top + height;
        if (bottom <= _height && bottom < bestBottom) {
            bestStep = i;
            bestBottom = bottom;
        }
    }
    if (bestStep == _steps.size())
        return false;

    x = _steps[bestStep].x;
    y = bestBottom - height;
    AddRectangle(bestStep, width, bestBottom);
    return true;
}

// Returns the y at which a rectangle of this width can be placed if its left edge is at this step, or -1 if the rectangle is too wide.
int Skyline::FindTop(size_t step, int width) const {
    if (_steps[step].x + width > _width)
        return -1;

    int top = 0;
    int coveredWidth = 0;
    while (coveredWidth < width) {
        top = std::max(top, _steps[step].y);
        coveredWidth += _steps[step].width;
        ++step;
    }
    return top;
}

// _steps is the lower edge of the area that is in use, from left to right; y grows downwards. Adds a rectangle below this edge. Its left
// side is at the given step, and its own lower edge replaces the steps that it covers.
void Skyline::AddRectangle(size_t step, int width, int bottom) {
    Step lowerEdge{_steps[step].x, width, bottom};

    int remainingWidth = width;
    while (remainingWidth > 0) {
        auto& covered = _steps[step];
        int coveredWidth = std::min(remainingWidth, covered.width);
        remainingWidth -= coveredWidth;
        covered.x += coveredWidth;
        covered.width -= coveredWidth;
        if (covered.width == 0)
            _steps.erase(_steps.begin() + static_cast<std::ptrdiff_t>(step));
    }

    _steps.insert(_steps.begin() + static_cast<std::ptrdiff_t>(step), lowerEdge);
}
