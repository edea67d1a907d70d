#pragma once

#include "Engine/Graphics/DrawList.h"

// Draws a DrawList with OpenGL ES 3, in few draw calls. The Window owns the renderer.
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
    Picture Read(const Area& area);  // reads the pixels that are drawn but not shown yet

    // Like Draw() and Read() above, but for a render target (see Textures::AddRenderTarget). DrawInto() clears the target first.
    void DrawInto(TextureId target, const DrawList& list, Vector2 screenSize);
    Picture Read(TextureId target);
    // Runs one blur pass from a texture into a target of any size. `spread` is the distance of the samples, in pixels of the source.
    void Blur(TextureId from, TextureId to, float spread, const Colour& tint = {});

    // Call this when another screen begins. It may remove textures that only the last screen needed.
    void StartScreen();
    // Sprites first drawn between StartPopups() and EndPopups() belong to popups, and may be removed together with the popups.
    void StartPopups();
    void EndPopups();
    // Loads a sprite for the next screen, so that the game doesn't stutter when that screen begins. Returns false if there is no room.
    bool Prepare(TextureId sprite);

    int DrawCalls() const;        // for the last DrawList
    size_t TextureBytes() const;  // used on the graphics card

private:
    struct State;
    State* _state;
};
