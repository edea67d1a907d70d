#pragma once

#include <cstddef>
#include <vector>

// Finds room for rectangles on a page, row upon row: it knows the lower outline of what lies there already, and the next
// one goes where it ends highest up. What was placed stays until all is cleared.
class Skyline {
public:
    Skyline(int width, int height) : _width(width), _height(height), _steps{{0, width, 0}} {}

    // Says where its upper left corner lies; false when there is no room left.
    bool Place(int width, int height, int& x, int& y);
    void Clear() { _steps = {{0, _width, 0}}; }

private:
    struct Step {
        int x, width, y;
    };
    int TopFor(size_t step, int width) const;
    void Cover(size_t step, int width, int bottom);

    int _width, _height;
    std::vector<Step> _steps;
};
