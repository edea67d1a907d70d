#pragma once

#include "Engine/Graphics/Window.h"

#include <ostream>

// One small window without a screen for all tests: opening one is slow.
inline Window& TestWindow() {
    static Window window({.title = "test", .width = 270, .height = 480, .isHidden = true});
    return window;
}

struct Pixel {
    int r, g, b;
    bool operator==(const Pixel&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Pixel& pixel) { return out << pixel.r << ' ' << pixel.g << ' ' << pixel.b; }
};

// What a picture of that window shows at a place of the world.
inline Pixel Seen(const Picture& picture, Vector2 place) {
    auto* pixel = &picture.pixels[(static_cast<size_t>((1920 - place.y) / 4) * picture.width + static_cast<size_t>(place.x / 4)) * 4];
    return {pixel[0], pixel[1], pixel[2]};
}
