#include "Engine/Images/AtlasImage.h"

#include "Engine/Graphics/Renderer.h"
#include "Engine/Images/SpriteShape.h"
#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"

#include <algorithm>

COMPONENT(AtlasImage, Graphic, spriteName, spriteAtlas, nameEnding, type, preserveAspect, nativeSize, light, pixelsPerUnitMultiplier,
          fillAmount, fillMethod, fillOrigin, fillClockwise, SetNativeSize)

const Sprite* AtlasImage::GetSprite(std::string_view atlas, std::string_view name) {
    if (!atlas.empty()) {
        auto* spriteOfAtlas = SpriteAtlas::Find(Compose(atlas, "_", name));
        if (spriteOfAtlas)
            return spriteOfAtlas;
    }
    return SpriteAtlas::Find(name);
}

// Returns the sprite that the image shows. Only looks it up again if its name has changed since the last call.
const Sprite* AtlasImage::GetSprite() {
    bool isSameSprite = spriteName == _lastSpriteName && spriteAtlas == _lastSpriteAtlas;
    if (isSameSprite)
        return _sprite;

    _lastSpriteName = spriteName;
    _lastSpriteAtlas = spriteAtlas;
    _sprite = GetSprite(spriteAtlas, spriteName);
    if (nativeSize)
        SetNativeSize();
    return _sprite;
}

void AtlasImage::OnCreated() { GetSprite(); }

void AtlasImage::SetNativeSize() {
    if (auto* sprite = GetSprite())
        Object().SetSize(sprite->size);
}

// Counts the visible pixels by the upper three bits of each channel. If two colours are equally frequent, returns the colour that was found
// first. Returns alpha 0 if the picture is transparent.
static Colour FindMostFrequentColour(const Picture& picture) {
    int counts[512] = {}, foundColours[512], foundCount = 0;
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
        auto* pixel = &picture.pixels[i];
        bool isVisible = pixel[3] >= 128;
        if (!isVisible)
            continue;

        int colour = pixel[0] >> 5 << 6 | pixel[1] >> 5 << 3 | pixel[2] >> 5;
        if (counts[colour] == 0)
            foundColours[foundCount++] = colour;
        ++counts[colour];
    }
    if (foundCount == 0)
        return {0, 0, 0, 0};

    int best = *std::max_element(foundColours, foundColours + foundCount, [&](int a, int b) { return counts[a] < counts[b]; });
    auto channel = [&](int shift) { return static_cast<float>((best >> shift & 7) << 5) / 255; };
    return {channel(6), channel(3), channel(0), 1};
}

// Lets the graphics card scale the sprite to a few pixels, and counts their colours.
Colour AtlasImage::GetDominantColor(int resolution) {
    auto* sprite = GetSprite();
    auto* renderer = Renderer::Current();
    if (!sprite || !renderer || resolution < 1)
        return {0, 0, 0, 0};

    DrawList list;
    list.AddQuad({}, {{0, 0}, {1, 1}}, sprite->texture, sprite->texels, PackColour(colour));
    auto target = Textures::AddRenderTarget(resolution, resolution);
    renderer->DrawInto(target, list, {1, 1});
    Picture picture = renderer->Read(target);
    Textures::Remove(target);
    return FindMostFrequentColour(picture);
}

Vector2 AtlasImage::PreferredSize() const {
    auto* sprite = GetSprite(spriteAtlas, spriteName);
    return sprite ? sprite->size : Vector2{-1, -1};
}

// Draws the sprite into the object's rectangle: stretched, with borders that keep their width, tiled, or only a part of it, as for a
// progress bar.
void AtlasImage::OnDraw(DrawList& list, float alpha) {
    auto* sprite = GetSprite();
    if (!sprite || colour.a * alpha <= 0)
        return;

    Rect area = Object().Rect();
    if (preserveAspect) {
        float spriteScale = std::min(area.Size().x / sprite->size.x, area.Size().y / sprite->size.y);
        Vector2 size = sprite->size * spriteScale;
        area = {area.Centre() - size * 0.5f, area.Centre() + size * 0.5f};
    }

    // `light` says how much the sprite brightens the background instead of covering it.
    auto place = Place();
    SpriteShape shape(list, *sprite, place, PackColour(colour, alpha, light));
    float amount = std::clamp(fillAmount, 0.0f, 1.0f);
    float scale = 1 / std::max(pixelsPerUnitMultiplier, 0.01f);
    switch (type) {
    case ImageType::Simple: shape.AddSimple(area); break;
    case ImageType::Sliced: shape.AddSliced(area, scale); break;
    case ImageType::Tiled: shape.AddTiled(area, scale); break;
    case ImageType::Filled:
        if (fillMethod == FillMethod::Radial) {
            shape.AddRadial(area, amount, fillOrigin, fillClockwise);
        } else {
            bool isVertical = fillMethod == FillMethod::Vertical, fromEnd = fillOrigin != 0;
            shape.AddFilled(area, isVertical, fromEnd, amount);
        }
        break;
    }
}
