#pragma once

#include "Engine/Graphics/DrawList.h"

// Draws lists with OpenGL ES 3, in few calls: all pages of the same size lie in one texture array. Needs a window's
// context, and lives no longer than that.
class Renderer {
public:
    Renderer();
    Renderer(const Renderer&) = delete;
    ~Renderer();

    // Part of the window, in its own pixels from the lower left corner.
    struct Area {
        int x = 0, y = 0, width = 0, height = 0;
    };
    // `screenSize` is the part of the world that fills the area.
    void Draw(const DrawList& list, Vector2 screenSize, const Area& area);
    Picture Read(const Area& area);  // of what has been drawn and not yet shown

    int DrawCalls() const;  // of the last list

private:
    struct State;
    State* _state;
};
