#pragma once

#include <string>

// Interface of components that show a sprite by its name.
class SpriteHolder {
public:
    virtual void ShowSprite(const std::string& name) = 0;

protected:
    ~SpriteHolder() = default;
};
