#pragma once

#include <cstddef>
#include <vector>

// Finds places for rectangles on a page. It only stores the lower outline of the rectangles that are there, and puts the next one where
// its lower edge is highest. Rectangles can't be removed one by one, only all with Clear().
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
    int TopFor(size_t step, int width) const;
    void Cover(size_t step, int width, int bottom);

    int _width, _height;
    std::vector<Step> _steps;
};
