#pragma once

#include <cstddef>
#include <vector>

// Finds places for rectangles on a texture page. Only stores the lower outline of the placed rectangles, and puts the next rectangle where
// its lower edge is highest. A single rectangle can't be removed; Clear() removes all.
class Skyline {
public:
    Skyline(int width, int height) : _width(width), _height(height), _steps{{0, width, 0}} {}

    // Returns the upper left corner of the new rectangle in x and y, or false if there is no room left.
    bool Place(int width, int height, int& x, int& y);
    void Clear() { _steps = {{0, _width, 0}}; }

private:
    struct Step {
        int x, width, y;
    };
    int FindTop(size_t step, int width) const;
    void AddRectangle(size_t step, int width, int bottom);

    int _width, _height;
    std::vector<Step> _steps;
};
