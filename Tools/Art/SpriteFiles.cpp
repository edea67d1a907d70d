#include "SpriteFiles.h"

#include "Parallel.h"
#include "Utility/Log.h"
#include "Utility/PackedPixels.h"

#include <algorithm>
#include <cstring>
#include <set>

namespace {
constexpr int LargestSide = 2048;  // of a page on the graphics card
constexpr int Whole = 4;           // pixels that become one in the smallest copy of a page
constexpr const char* Extension = ".sprite";

int SideOf(int drawn) { return (drawn + 2 * Edge + Whole - 1) / Whole * Whole; }

std::string MakeFile(const Sprite& sprite, const Drawing& drawing) {
    int width = SideOf(sprite.drawnWidth), height = SideOf(sprite.drawnHeight);
    if (width > LargestSide || height > LargestSide)
        throw std::runtime_error(Compose(sprite.path.string(), " is larger than a page"));
    std::vector<uint8_t> from = drawing.PixelsOf(sprite), pixels(static_cast<size_t>(width) * height * 4);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            int row = std::clamp(y - Edge, 0, sprite.drawnHeight - 1), column = std::clamp(x - Edge, 0, sprite.drawnWidth - 1);
            std::memcpy(&pixels[(static_cast<size_t>(y) * width + x) * 4],
                        &from[(static_cast<size_t>(row) * sprite.drawnWidth + column) * 4], 4);
        }
    return PackedPixels::Pack(width, height, pixels.data());
}
}  // namespace

std::string FileNameOf(const Sprite& sprite) { return Compose(sprite.name, "-", sprite.key, Extension); }

int WriteMissingFiles(const std::vector<Sprite>& sprites, const Drawing& drawing, const Path& folder) {
    std::atomic<int> made = 0;
    InParallel(sprites.size(), [&](size_t i) {
        Path path = folder / FileNameOf(sprites[i]);
        if (std::filesystem::exists(path))
            return;
        WriteFile(path, MakeFile(sprites[i], drawing));
        ++made;
    });
    return made;
}

void RemoveOtherFiles(const std::vector<Sprite>& sprites, const Path& folder) {
    std::set<std::string> names;
    for (const Sprite& sprite : sprites)
        names.insert(FileNameOf(sprite));
    for (auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == Extension && !names.contains(entry.path().filename()))
            std::filesystem::remove(entry);
}
