#pragma once

#include "Engine/Graphics/Skyline.h"
#include "Engine/Graphics/TextureSource.h"

// Textures on the graphics card. They lie on pages, and pages of one kind and size are layers of one texture array, so that
// quads with different pictures can be drawn in one call. Sprites share pages, everything else has one to itself.
class TextureStore {
public:
    struct Place {
        uint32_t life = 0;
        uint16_t array = 0, layer = 0;
        uint16_t x = 0, y = 0;   // of its upper left corner
        bool isMissing = false;  // its file could not be read
    };
    enum class Kind : uint8_t { Sprites, Pictures, Letters, Target };
    // What its sprites came into view for. They never share pages, so that those of one can go and the others stay.
    enum class Use : uint8_t { Screen, Popups, NextScreen };
    struct Array {
        struct Resident {
            TextureId texture;
            uint32_t life;
        };
        struct Page {
            Skyline room;
            std::vector<Resident> residents;
            uint32_t lastSeen = 0;
        };
        Kind kind = Kind::Sprites;
        Use use = Use::Screen;
        int width = 0, height = 0;
        unsigned name = 0;  // 0: there is none at this place
        std::vector<Page> pages;
    };

    TextureStore() = default;
    TextureStore(const TextureStore&) = delete;
    ~TextureStore();

    void StartFrame();
    // Another screen begins: when there are many pages, those of the last one are given back.
    void StartScreen();
    // Between the two, new sprites are those of popups; afterwards their pages are given back when there are many.
    void StartPopups() { _use = Use::Popups; }
    void EndPopups();
    bool Prepare(TextureId sprite);  // for the next screen; false: there is no room for more
    const Place& Find(TextureId texture);  // brings its pixels first if need be
    const Array& ArrayAt(size_t index) const { return _arrays[index]; }
    size_t ArrayCount() const { return _arrays.size(); }
    size_t Bytes() const;

private:
    struct Size {
        int width, height;
    };
    void Bring(TextureId texture, TextureSource& source, Place& place);
    // On a page of this kind and size, if need be on one that is out of sight.
    Place FindRoom(Kind kind, Size page, Size needed);
    void AddArray(Kind kind, Size page);
    int CountPages(Kind kind) const;
    void Clear(Array::Page& page);
    void Remove(Array& array);
    template <class F>
    void RemoveSprites(F condition);
    void UploadBlocks(const Place& place, Size size, const uint8_t* blocks);
    void Upload(const Place& place, const Picture& picture);
    void UploadMask(const Place& place, TextureSource& source);

    std::vector<Array> _arrays;
    std::vector<Place> _places;
    SpriteBlocks _sprite;  // the last one read
    uint32_t _frame = 1;
    Use _use = Use::Screen;
};
