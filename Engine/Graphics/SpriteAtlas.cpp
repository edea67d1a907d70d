#include "Engine/Graphics/SpriteAtlas.h"

#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Record.h"

#include <fstream>
#include <sstream>
#include <unordered_map>
#include <utility>

namespace {
struct NameHash {
    using is_transparent = void;
    size_t operator()(std::string_view name) const { return std::hash<std::string_view>()(name); }
};
std::unordered_map<std::string, Sprite, NameHash, std::equal_to<>> sprites;

// Reads the entry of a sprite in atlas.json. There, y grows downwards from the upper edge of the picture. In a Sprite, `drawn` is measured
// from the lower left corner instead.
Sprite ReadSprite(const Json& entry, const std::string& folder) {
    auto readNumbers = [&](std::string_view member, float(&numbers)[4], size_t count) {
        auto* list = entry.Find(member);
        if (!list)
            return;
        if (list->Items().size() != count)
            throw JsonError(Compose("\"", member, "\" of the sprite \"", entry.Name(), "\" doesn't have ", count, " numbers"));

        for (size_t i = 0; i < count; ++i)
            numbers[i] = static_cast<float>(list->Items()[i].AsNumber());
    };
    float rect[4] = {}, offset[4] = {}, size[4] = {}, border[4] = {};
    readNumbers("rect", rect, 4);
    readNumbers("offset", offset, 2);
    readNumbers("size", size, 2);
    readNumbers("border", border, 4);

    Vector2 drawnSize{rect[2], rect[3]};
    Vector2 lowerLeft{offset[0], size[1] - offset[1] - drawnSize.y};
    return {.texture = Textures::AddSprite(Compose(folder, "/", entry["file"].AsText())),
            .texels = {{rect[0], rect[1]}, {rect[0] + rect[2], rect[1] + rect[3]}},
            .drawn = {lowerLeft, lowerLeft + drawnSize},
            .size = {size[0], size[1]},
            .left = border[0],
            .top = border[1],
            .right = border[2],
            .bottom = border[3]};
}
}  // namespace

// Reads which sprites there are in a folder, but not yet their pixels. A sprite with a known name replaces the old one.
void SpriteAtlas::Open(const std::string& folder) {
    std::string path = folder + "/atlas.json";
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw std::runtime_error(Compose("there is no \"", path, "\" yet: ./play draws the sprites"));

    std::ostringstream text;
    text << file.rdbuf();

    Json index = Json::Parse(text.view());
    for (auto& entry : index.Items()) {
        auto newSprite = ReadSprite(entry, folder);
        auto oldSprite = std::exchange(sprites[entry.Name()], newSprite);
        Textures::Remove(oldSprite.texture);  // does nothing if the name is new
    }
}

const Sprite* SpriteAtlas::Find(std::string_view name) {
    auto found = sprites.find(name);
    return found == sprites.end() ? nullptr : &found->second;
}
