#include "Engine/Graphics/TextureStore.h"

#include "Utility/Guard.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <stdexcept>

namespace {
constexpr int PageSize = 2048;

bool IsFree(const TextureStore::Array::Layer& layer) {
    if (layer.texture == TextureId::None)
        return true;
    auto& source = TextureSource::Of(layer.texture);
    return source.life != layer.life || source.kind == TextureSource::Kind::Removed;
}

void Allocate(TextureStore::Array& array, int capacity) {
    glGenTextures(1, &array.name);
    glBindTexture(GL_TEXTURE_2D_ARRAY, array.name);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, array.width, array.height, capacity);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (glGetError() == GL_OUT_OF_MEMORY)
        throw std::runtime_error("the graphics card has no room for more textures");
    array.capacity = capacity;
}

void Grow(TextureStore::Array& array) {
    GLuint old = array.name;
    int count = array.capacity;
    Allocate(array, std::max(1, count * 2));
    GLuint frames[2];
    glGenFramebuffers(2, frames);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frames[0]);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frames[1]);
    glDisable(GL_SCISSOR_TEST);
    for (int layer = 0; layer < count; ++layer) {
        glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, old, 0, layer);
        glFramebufferTextureLayer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, array.name, 0, layer);
        glBlitFramebuffer(0, 0, array.width, array.height, 0, 0, array.width, array.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(2, frames);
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
    return place;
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

    bool isTarget = source.kind == Kind::Target;
    bool isPage = !isTarget && picture.width <= PageSize && picture.height <= PageSize;
    size_t index = FindArray(isPage ? PageSize : picture.width, isPage ? PageSize : picture.height, isTarget);
    auto& array = _arrays[index];
    size_t layer = std::find_if(array.layers.begin(), array.layers.end(), IsFree) - array.layers.begin();
    if (layer == array.layers.size())
        array.layers.emplace_back();
    if (static_cast<int>(array.layers.size()) > array.capacity)
        Grow(array);
    array.layers[layer] = {texture, source.life};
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
    source.changedFrom = source.changedTo = 0;
}
