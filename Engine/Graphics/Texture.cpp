#include "Engine/Graphics/TextureSource.h"

#include "Utility/Log.h"
#include "Utility/PackedPixels.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <deque>
#include <fstream>
#include <stdexcept>

namespace {
std::deque<TextureSource>& Sources() {
    static std::deque<TextureSource> sources(1);  // number 0 is TextureId::None
    return sources;
}

uint32_t countAdded = 0;
size_t lowestFree = 1;  // all lower numbers are in use

TextureId Add(TextureSource source) {
    auto& sources = Sources();
    size_t number = lowestFree;
    while (number < sources.size() && sources[number].kind != TextureSource::Kind::Removed)
        ++number;
    if (number > UINT16_MAX)
        throw std::runtime_error("there are too many textures");
    if (number == sources.size())
        sources.emplace_back();
    source.life = sources[number].life + 1;
    ++countAdded;
    lowestFree = number + 1;
    sources[number] = std::move(source);
    return static_cast<TextureId>(number);
}

struct Surface {
    SDL_Surface* surface;
    ~Surface() { SDL_FreeSurface(surface); }
};

Picture TakePixels(const Surface& file) {
    if (!file.surface)
        throw std::runtime_error(Compose("a picture can't be read: ", IMG_GetError()));
    Surface plain{SDL_ConvertSurfaceFormat(file.surface, SDL_PIXELFORMAT_RGBA32, 0)};
    if (!plain.surface)
        throw std::runtime_error(Compose("a picture can't be used: ", SDL_GetError()));

    Picture picture{plain.surface->w, plain.surface->h, {}};
    size_t row = picture.width * 4;
    picture.pixels.resize(row * picture.height);
    for (int y = 0; y < picture.height; ++y)
        std::memcpy(&picture.pixels[y * row], static_cast<uint8_t*>(plain.surface->pixels) + y * plain.surface->pitch, row);
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
        unsigned alpha = picture.pixels[i + 3];
        if (alpha != 255)
            for (int part = 0; part < 3; ++part)
                picture.pixels[i + part] = static_cast<uint8_t>((picture.pixels[i + part] * alpha + 127) / 255);
    }
    return picture;
}

struct PictureSize {
    int width = 0, height = 0;  // 0: neither PNG nor JPEG
};

PictureSize ReadSize(std::string_view file) {
    auto number = [&](size_t at, int bytes) {
        int value = 0;
        for (int i = 0; i < bytes; ++i)
            value = static_cast<int>(static_cast<unsigned>(value) << 8 | static_cast<uint8_t>(file[at + i]));
        return value;
    };
    if (file.starts_with("\x89PNG\r\n\x1A\n") && file.size() >= 24)
        return {number(16, 4), number(20, 4)};
    if (!file.starts_with("\xFF\xD8"))
        return {};
    for (size_t at = 2; at + 9 <= file.size() && number(at, 1) == 0xFF;) {
        int kind = number(at + 1, 1);
        if (kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC)
            return {number(at + 7, 2), number(at + 5, 2)};
        at += 2 + static_cast<size_t>(number(at + 2, 2));
    }
    return {};
}
}  // namespace

TextureSource& TextureSource::Of(TextureId texture) { return Sources().at(static_cast<size_t>(texture)); }

void SpriteBlocks::Read(const std::string& path) {
    std::ifstream from(path, std::ios::binary | std::ios::ate);
    file.resize(from ? static_cast<size_t>(from.tellg()) : 0);
    from.seekg(0);
    if (!from.read(file.data(), static_cast<std::streamsize>(file.size())))
        throw std::runtime_error(Compose("the sprite \"", path, "\" can't be read"));
    PackedPixels packed(file, PackedPixels::Form::Blocks);
    packed.Unpack(blocks);
    width = packed.Width();
    height = packed.Height();
}

Picture Picture::Decode(std::string_view file, int longestSide) {
    auto size = ReadSize(file);
    if (size.width <= 0 || size.height <= 0)
        throw std::runtime_error("this is neither a PNG nor a JPEG picture");
    if (size.width > longestSide || size.height > longestSide)
        throw std::runtime_error(Compose("a picture of ", size.width, " x ", size.height, " is too large"));
    return TakePixels({IMG_Load_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1)});
}

void Picture::Save(const std::string& path) const {
    auto plain = pixels;
    for (size_t i = 0; i < plain.size(); i += 4)
        if (unsigned alpha = plain[i + 3]; alpha != 0 && alpha != 255)
            for (int part = 0; part < 3; ++part)
                plain[i + part] = static_cast<uint8_t>(std::min(255u, (plain[i + part] * 255 + alpha / 2) / alpha));
    Surface surface{SDL_CreateRGBSurfaceWithFormatFrom(plain.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32)};
    auto* file = SDL_RWFromFile(path.c_str(), "wb");
    bool isWritten = file && surface.surface && IMG_SavePNG_RW(surface.surface, file, 0) == 0;
    bool isClosed = file && SDL_RWclose(file) == 0;  // a full disk may be reported only now
    if (!isWritten || !isClosed)
        throw std::runtime_error(Compose("the picture \"", path, "\" can't be written: ", SDL_GetError()));
}

TextureId Textures::AddSprite(std::string path) { return Add({.kind = TextureSource::Kind::Sprite, .path = std::move(path)}); }

TextureId Textures::AddPicture(Picture picture) { return Add({.kind = TextureSource::Kind::Picture, .picture = std::move(picture)}); }

TextureId Textures::AddMask(int width, int height) {
    return Add({.kind = TextureSource::Kind::Mask, .picture = {width, height, std::vector<uint8_t>(static_cast<size_t>(width) * height)}});
}

void Textures::ChangeMask(TextureId texture, int x, int y, int width, int height, const uint8_t* pixels) {
    auto& source = TextureSource::Of(texture);
    for (int row = 0; row < height; ++row)
        std::copy_n(pixels + row * width, width, &source.picture.pixels[static_cast<size_t>(y + row) * source.picture.width + x]);
    bool isFirst = source.changedFrom == source.changedTo;
    source.changedFrom = isFirst ? y : std::min(source.changedFrom, y);
    source.changedTo = isFirst ? y + height : std::max(source.changedTo, y + height);
}

TextureId Textures::AddTarget(int width, int height) { return Add({.kind = TextureSource::Kind::Target, .picture = {width, height, {}}}); }
TextureId Textures::AddTarget(Vector2 size) {
    return AddTarget(std::max(1, static_cast<int>(size.x)), std::max(1, static_cast<int>(size.y)));
}

uint32_t Textures::CountAdded() { return countAdded; }

Vector2 Textures::SizeOf(TextureId texture) {
    auto& picture = TextureSource::Of(texture).picture;
    return {static_cast<float>(picture.width), static_cast<float>(picture.height)};
}

void Textures::Remove(TextureId texture) {
    if (texture == TextureId::None)
        return;
    auto& source = TextureSource::Of(texture);
    source = {.life = source.life};
    lowestFree = std::min(lowestFree, static_cast<size_t>(texture));
}
