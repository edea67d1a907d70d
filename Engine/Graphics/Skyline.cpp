#include "Engine/Graphics/Skyline.h"

#include <algorithm>
#include <climits>

bool Skyline::Place(int width, int height, int& x, int& y) {
    size_t bestStep = _steps.size();
    int bestBottom = INT_MAX;
    for (size_t i = 0; i < _steps.size(); ++i) {
        int top = FindTop(i, width);
        if (top < 0)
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
    RaiseOutline(bestStep, width, bestBottom);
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

// Replaces everything above a new rectangle by a single step at its lower edge.
void Skyline::RaiseOutline(size_t step, int width, int bottom) {
    Step newStep{_steps[step].x, width, bottom};

    int remainingWidth = width;
    while (remainingWidth > 0) {
        int coveredWidth = std::min(remainingWidth, _steps[step].width);
        remainingWidth -= coveredWidth;
        _steps[step].x += coveredWidth;
        _steps[step].width -= coveredWidth;

        bool isStepCovered = _steps[step].width == 0;
        if (isStepCovered)
            _steps.erase(_steps.begin() + static_cast<std::ptrdiff_t>(step));
    }

    _steps.insert(_steps.begin() + static_cast<std::ptrdiff_t>(step), newStep);
}
