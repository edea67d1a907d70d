#pragma once

#include "Engine/Graphics/DrawList.h"

// Draws lists with OpenGL ES 3, in few calls. Belongs to the window and lives no longer.
class Renderer {
public:
    Renderer();
    Renderer(const Renderer&) = delete;
    ~Renderer();
    static Renderer* Current();  // null in a run without a window

    // Part of the window, in its own pixels from the lower left corner.
    struct Area {
        int x = 0, y = 0, width = 0, height = 0;
        bool isMirrored = false;  // left to right
    };
    // `screenSize` is the part of the world that fills the area.
    void Draw(const DrawList& list, Vector2 screenSize, const Area& area);
    Picture Read(const Area& area);  // of what has been drawn and not yet shown

    // The same for targets (see Textures::AddTarget), which are cleared first.
    void DrawInto(TextureId target, const DrawList& list, Vector2 screenSize);
    Picture Read(TextureId target);
    // One soft pass from a texture to a target of any size; `spread` is how far it reaches, in pixels of the source.
    void Blur(TextureId from, TextureId to, float spread, const Colour& tint = {});

    // Another screen begins: pictures that were only needed before may go.
    void StartScreen();
    // What comes into view between the two is for popups, and may go with them.
    void StartPopups();
    void EndPopups();
    // Reads a sprite for the next screen, which else would stop for it. False: there is no room for more.
    bool Prepare(TextureId sprite);

    int DrawCalls() const;        // of the last list
    size_t TextureBytes() const;  // taken on the graphics card

private:
    struct State;
    State* _state;
};
