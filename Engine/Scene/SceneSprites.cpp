#include "Engine/Scene/SceneSprites.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/DrawOrder.h"
#include "Engine/Scene/World.h"

#include <algorithm>
#include <map>

namespace {
constexpr float PixelsPerFrame = 300'000;  // loading so many pixels takes 1 ms at most

// The sprites that each scene has shown, by the name of the scene.
std::map<std::string, std::vector<TextureId>>& SpritesOfScenes() {
    static auto& sprites = *new std::map<std::string, std::vector<TextureId>>;
    return sprites;
}
}  // namespace

// Remembers which sprites this scene shows now, so that Preload() can load them before the scene is next opened.
void SceneSprites::RecordSprites() {
    DrawList list;
    DrawOrder::Draw(list);
    auto& sprites = SpritesOfScenes()[World::Get().SceneName()];
    sprites.clear();
    for (auto& piece : list.Pieces())
        sprites.push_back(piece.texture);
    std::sort(sprites.begin(), sprites.end());
    sprites.erase(std::unique(sprites.begin(), sprites.end()), sprites.end());
}

// Loads the sprites that a scene has shown before, only a few in each frame. Stops when there is no more room on the graphics card: the
// scene then loads the others when it draws them.
Routine SceneSprites::Preload(std::string scene) {
    float pixels = 0;
    for (auto sprite : std::vector(SpritesOfScenes()[scene])) {  // a copy, because RecordSprites() may change the list meanwhile
        auto* renderer = Renderer::Current();
        bool hasRoom = renderer && renderer->Prepare(sprite);
        if (!hasRoom)
            co_return;

        Vector2 size = Textures::SizeOf(sprite);
        pixels += size.x * size.y;
        if (pixels > PixelsPerFrame) {
            pixels = 0;
            co_await NextFrame();
        }
    }
}
