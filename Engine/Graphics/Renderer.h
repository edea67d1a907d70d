#pragma once

#include "Engine/Graphics/DrawList.h"

// Draws a DrawList with OpenGL ES 3, in few draw calls. The window owns it.
class Renderer {
public:
    Renderer();
    Renderer(const Renderer&) = delete;
    ~Renderer();
    static Renderer* Current();  // null in a run without a window

    // A part of the window, in pixels from its lower left corner.
    struct Area {
        int x = 0, y = 0, width = 0, height = 0;
        bool isMirrored = false;  // swaps left and right
    };
    // `screenSize` is the part of the world that fills the area, in world units.
    void Draw(const DrawList& list, Vector2 screenSize, const Area& area);
    Picture Read(const Area& area);  // reads what has been drawn but isn't shown yet

    // The same for render targets (see Textures::AddTarget). Clears the target first.
    void DrawInto(TextureId target, const DrawList& list, Vector2 screenSize);
    Picture Read(TextureId target);
    // Runs one blur pass from a texture into a target of any size. `spread` is the distance of the samples, in pixels of the source.
    void Blur(TextureId from, TextureId to, float spread, const Colour& tint = {});

    // Call it when another screen begins: it may remove pictures that only the last one needed.
    void StartScreen();
    // Sprites that are drawn for the first time between these two calls belong to popups, and may be removed with them.
    void StartPopups();
    void EndPopups();
    // Loads a sprite for the next screen, so that the game doesn't stop when that begins. Returns false if there is no room for more.
    bool Prepare(TextureId sprite);

    int DrawCalls() const;        // for the last list
    size_t TextureBytes() const;  // used on the graphics card

private:
    struct State;
    State* _state;
};
