#pragma once

#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Images/SpriteHolder.h"
#include "Engine/Layout/SizedContent.h"
#include "Engine/Scene/Graphic.h"

ENUM(ImageType, uint8_t, Simple, Sliced, Tiled, Filled)
ENUM(FillMethod, uint8_t, Horizontal, Vertical, Radial)

// Shows a sprite by its name, stretched to its object's rectangle. A name that no atlas knows draws nothing.
class AtlasImage : public Graphic, public SizedContent, public SpriteHolder {
public:
    std::string spriteName;   // looked up when it is next drawn
    std::string spriteAtlas;  // sprites of this subject go first: "pot_1" of "happy_meal" is "happy_meal_pot_1"
    std::string nameEnding;   // joins every name that is set: "_low" where all panels have a low form

    ImageType type = ImageType::Simple;
    bool preserveAspect = false;
    bool nativeSize = false;            // the object takes the size of each new sprite
    float light = 0;                    // 1: added to what lies below instead of covering it
    float pixelsPerUnitMultiplier = 1;  // above 1 the borders of a sliced image, or the tiles, are drawn smaller

    float fillAmount = 1;  // of a filled image
    FillMethod fillMethod = FillMethod::Horizontal;
    int fillOrigin = 0;  // horizontal: 0 left, 1 right; vertical: 0 bottom, 1 top; radial: 0 bottom, 1 right, 2 top, 3 left
    bool fillClockwise = true;

    void SetSprite(std::string_view name) { spriteName.assign(name).append(nameEnding); }
    void ShowSprite(const std::string& name) override { SetSprite(name); }
    void SetNativeSize();

    // The most frequent colour of the picture, roughly, looked at in this many rows and columns. Nothing (alpha 0) for a
    // picture that isn't there or can't be seen, and in a run without a window.
    Colour GetDominantColor(int resolution);

    const Sprite* GetSprite();  // null when there is none of that name
    static const Sprite* GetSprite(std::string_view atlas, std::string_view name);

    void OnDraw(DrawList& list, float alpha) override;
    Vector2 PreferredSize() const override;

private:
    void OnCreated() override;

    const Sprite* _sprite = nullptr;
    std::string _lastSpriteName, _lastSpriteAtlas;
};
