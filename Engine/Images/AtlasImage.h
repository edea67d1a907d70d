#pragma once

#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Images/SpriteHolder.h"
#include "Engine/Layout/SizedContent.h"
#include "Engine/Scene/Graphic.h"

ENUM(ImageType, uint8_t, Simple, Sliced, Tiled, Filled)
ENUM(FillMethod, uint8_t, Horizontal, Vertical, Radial)

// Shows a sprite, stretched to its object's rectangle. Draws nothing if there is no sprite with this name.
class AtlasImage : public Graphic, public SizedContent, public SpriteHolder {
public:
    std::string spriteName;   // looked up when the image is next drawn
    std::string spriteAtlas;  // tried first as a prefix of the name: "pot_1" with "happy_meal" is "happy_meal_pot_1"
    std::string nameEnding;   // added to every name that SetSprite() gets, such as "_low" on panels that use the low version of sprites

    ImageType type = ImageType::Simple;
    bool preserveAspect = false;
    bool nativeSize = false;            // the object takes the size of each new sprite
    float light = 0;                    // 1: the sprite brightens the background instead of covering it
    float pixelsPerUnitMultiplier = 1;  // above 1: the borders of a sliced image and the tiles of a tiled one are smaller

    float fillAmount = 1;  // the visible share of a filled image, from 0 to 1
    FillMethod fillMethod = FillMethod::Horizontal;
    int fillOrigin = 0;  // horizontal: 0 left, 1 right; vertical: 0 bottom, 1 top; radial: 0 bottom, 1 right, 2 top, 3 left
    bool fillClockwise = true;

    void SetSprite(std::string_view name) { spriteName.assign(name).append(nameEnding); }
    void ShowSprite(const std::string& name) override { SetSprite(name); }
    void SetNativeSize();

    // Returns roughly the most frequent colour of the picture, after scaling it to `resolution` rows and columns. The result has
    // alpha 0 if there is no picture, if it is transparent, and in a run without a window.
    Colour GetDominantColor(int resolution);

    const Sprite* GetSprite();  // null if there is none with this name
    static const Sprite* GetSprite(std::string_view atlas, std::string_view name);

    void OnDraw(DrawList& list, float alpha) override;
    Vector2 PreferredSize() const override;

private:
    void OnCreated() override;

    const Sprite* _sprite = nullptr;
    std::string _lastSpriteName, _lastSpriteAtlas;
};
