#include "Engine/Graphics/TextureStore.h"

#include "Utility/Guard.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <stdexcept>

namespace {
constexpr int PageSize = 2048;

// Smaller copies of each page, so that pictures shown small don't flicker. The gaps between sprites are wide enough for two.
constexpr int Levels = 3;

// From here on pages that were not seen for some time make room for others. They are read again when need be.
constexpr size_t ManyPages = 10;
constexpr uint32_t LongUnseen = 600;  // frames

bool IsFree(const TextureStore::Array::Layer& layer) {
    if (layer.texture == TextureId::None)
        return true;
    auto& source = TextureSource::Of(layer.texture);
    return source.life != layer.life || source.kind == TextureSource::Kind::Removed;
}

void Allocate(TextureStore::Array& array, int capacity) {
    glGenTextures(1, &array.name);
    glBindTexture(GL_TEXTURE_2D_ARRAY, array.name);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, array.isTarget ? 1 : Levels, GL_RGBA8, array.width, array.height, capacity);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, array.isTarget ? GL_LINEAR : GL_LINEAR_MIPMAP_NEAREST);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (glGetError() == GL_OUT_OF_MEMORY)
        throw std::runtime_error("the graphics card has no room for more textures");
    array.capacity = capacity;
}

// Copies layers from one texture to another, or from one of its sizes to the next.
class LayerCopier {
public:
    LayerCopier() {
        glGenFramebuffers(2, _frames);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, _frames[0]);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _frames[1]);
        glDisable(GL_SCISSOR_TEST);
    }
    ~LayerCopier() {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glDeleteFramebuffers(2, _frames);
    }
    void Copy(GLuint from, int fromLevel, GLuint to, int toLevel, int layer, int width, int fromRow, int toRow) {
        glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, from, fromLevel, layer);
        glFramebufferTextureLayer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, to, toLevel, layer);
        int shrink = toLevel - fromLevel;
        glBlitFramebuffer(0, fromRow, width, toRow, 0, fromRow >> shrink, width >> shrink, toRow >> shrink, GL_COLOR_BUFFER_BIT,
                          shrink ? GL_LINEAR : GL_NEAREST);
    }

private:
    GLuint _frames[2];
};

void MakeSmallerCopies(const TextureStore::Array& array, int layer, int fromRow, int toRow) {
    LayerCopier copier;
    constexpr int whole = 1 << (Levels - 1);
    fromRow = fromRow / whole * whole;
    toRow = std::min((toRow + whole - 1) / whole * whole, array.height);
    for (int from = 0; from + 1 < Levels; ++from)
        copier.Copy(array.name, from, array.name, from + 1, layer, array.width >> from, fromRow >> from, toRow >> from);
}

void Grow(TextureStore::Array& array) {
    GLuint old = array.name;
    int count = array.capacity;
    Allocate(array, count < 4 ? std::max(1, count * 2) : count + 4);
    LayerCopier copier;
    for (int layer = 0; layer < count; ++layer)
        for (int level = 0; level < Levels; ++level)
            copier.Copy(old, level, array.name, level, layer, array.width >> level, 0, array.height >> level);
    glDeleteTextures(1, &old);
}
}  // namespace

TextureStore::~TextureStore() {
    for (auto& array : _arrays)
        glDeleteTextures(1, &array.name);
}

const TextureStore::Place& TextureStore::Find(TextureId texture) {
    size_t number = static_cast<size_t>(texture);
    if (number >= _places.size())
        _places.resize(number + 1);
    auto& place = _places[number];
    auto& source = TextureSource::Of(texture);
    if (place.life != source.life) {
        place = {.life = source.life, .isMissing = true};
        Guard("loading a texture", [&] { Bring(texture, source, place); });
    } else if (source.changedFrom != source.changedTo) {
        UploadMask(place, source);
    }
    if (!place.isMissing)
        _arrays[place.array].layers[place.layer].lastUsed = _frame;
    return place;
}

size_t TextureStore::FindLayer(Array& array) {
    auto& layers = array.layers;
    auto layer = std::find_if(layers.begin(), layers.end(), IsFree);
    if (layer == layers.end() && layers.size() >= ManyPages) {
        auto oldest = std::min_element(layers.begin(), layers.end(), [](auto& a, auto& b) { return a.lastUsed < b.lastUsed; });
        if (_frame - oldest->lastUsed > LongUnseen) {
            _places[static_cast<size_t>(oldest->texture)] = {};
            layer = oldest;
        }
    }
    if (layer == layers.end())
        layer = layers.insert(layer, Array::Layer());
    size_t index = layer - layers.begin();
    if (static_cast<int>(layers.size()) > array.capacity)
        Grow(array);
    return index;
}

size_t TextureStore::FindArray(int width, int height, bool isTarget) {
    for (size_t i = 0; i < _arrays.size(); ++i) {
        auto& array = _arrays[i];
        if (!isTarget && !array.isTarget && array.width == width && array.height == height)
            return i;
        if (isTarget && array.isTarget && IsFree(array.layers[0])) {
            glDeleteTextures(1, &array.name);
            array = {.width = width, .height = height, .isTarget = true};
            return i;
        }
    }
    _arrays.push_back({.width = width, .height = height, .isTarget = isTarget});
    return _arrays.size() - 1;
}

void TextureStore::Bring(TextureId texture, TextureSource& source, Place& place) {
    using Kind = TextureSource::Kind;
    if (source.kind == Kind::Removed)
        return;
    Picture file;
    if (source.kind == Kind::File) {
        file = Picture::Load(source.path);
        source.picture.width = file.width;
        source.picture.height = file.height;
    }
    const Picture& picture = source.kind == Kind::File ? file : source.picture;

    // Sprites and letters share pages of one size. Single pictures, players' photos say, get small ones.
    bool isTarget = source.kind == Kind::Target;
    int longest = std::max(picture.width, picture.height);
    int side = source.kind == Kind::Picture ? static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::max(longest, 128)))) : PageSize;
    bool isPage = !isTarget && longest <= side;
    size_t index = FindArray(isPage ? side : picture.width, isPage ? side : picture.height, isTarget);
    auto& array = _arrays[index];
    size_t layer = FindLayer(array);
    array.layers[layer] = {texture, source.life, _frame};
    place = {.life = source.life, .array = static_cast<uint16_t>(index), .layer = static_cast<uint16_t>(layer)};

    if (source.kind == Kind::Mask) {
        source.changedFrom = 0;
        source.changedTo = picture.height;
        UploadMask(place, source);
    } else if (!isTarget) {
        Upload(place, picture);
    }
}

void TextureStore::Upload(const Place& place, const Picture& picture) {
    glBindTexture(GL_TEXTURE_2D_ARRAY, _arrays[place.array].name);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, place.layer, picture.width, picture.height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                    picture.pixels.data());
    MakeSmallerCopies(_arrays[place.array], place.layer, 0, picture.height);
}

void TextureStore::UploadMask(const Place& place, TextureSource& source) {
    auto& mask = source.picture;
    int rows = source.changedTo - source.changedFrom;
    std::vector<uint32_t> white(static_cast<size_t>(mask.width) * rows);
    const uint8_t* from = &mask.pixels[static_cast<size_t>(source.changedFrom) * mask.width];
    for (size_t i = 0; i < white.size(); ++i)
        white[i] = from[i] * 0x01010101u;
    glBindTexture(GL_TEXTURE_2D_ARRAY, _arrays[place.array].name);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, source.changedFrom, place.layer, mask.width, rows, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                    white.data());
    MakeSmallerCopies(_arrays[place.array], place.layer, source.changedFrom, source.changedTo);
    source.changedFrom = source.changedTo = 0;
}
