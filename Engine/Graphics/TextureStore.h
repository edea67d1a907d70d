#pragma once

#include "Engine/Graphics/TextureSource.h"

// Textures on the graphics card. All pages of one size are layers of one texture array, so that quads with different
// pages can be drawn in one call; a smaller picture takes a corner of a layer.
class TextureStore {
public:
    struct Place {
        uint32_t life = 0;
        uint16_t array = 0, layer = 0;
        bool isMissing = false;  // its file could not be read
    };
    struct Array {
        int width = 0, height = 0;
        bool isTarget = false;  // never shared: a texture can't be read while it is drawn into
        unsigned name = 0;
        int capacity = 0;
        struct Layer {
            TextureId texture = TextureId::None;
            uint32_t life = 0;
            uint32_t lastUsed = 0;
        };
        std::vector<Layer> layers;
    };

    TextureStore() = default;
    TextureStore(const TextureStore&) = delete;
    ~TextureStore();

    void StartFrame() { ++_frame; }
    const Place& Find(TextureId texture);  // brings its pixels first if need be
    const Array& ArrayAt(size_t index) const { return _arrays[index]; }
    size_t ArrayCount() const { return _arrays.size(); }

private:
    void Bring(TextureId texture, TextureSource& source, Place& place);
    size_t FindArray(int width, int height, bool isTarget);
    size_t FindLayer(Array& array);
    void Upload(const Place& place, const Picture& picture);
    void UploadMask(const Place& place, TextureSource& source);

    std::vector<Array> _arrays;
    std::vector<Place> _places;
    uint32_t _frame = 1;
};
