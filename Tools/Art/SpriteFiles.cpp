#include "SpriteFiles.h"

#include "Utility/Log.h"
#include "Utility/PackedPixels.h"
#include "Utility/Parallel.h"
#include "Utility/PixelBlocks.h"

#include <algorithm>
#include <cstring>
#include <set>

namespace {
constexpr int LargestSide = 2048;  // pixels; the size of a texture page on the graphics card
constexpr const char* Extension = ".sprite";

// Part of the file names. Change it whenever the contents of the files change.
constexpr const char* Version = "blocks-1";

int SideOf(int drawn) { return (drawn + 2 * Edge + PixelBlocks::Whole - 1) / PixelBlocks::Whole * PixelBlocks::Whole; }

std::string MakeFile(const Sprite& sprite, const Drawing& drawing) {
    int width = SideOf(sprite.drawnWidth), height = SideOf(sprite.drawnHeight);
    if (width > LargestSide || height > LargestSide)
        throw std::runtime_error(Compose(sprite.path.string(), " is larger than a texture page"));
    std::vector<uint8_t> from = drawing.PixelsOf(sprite), pixels(static_cast<size_t>(width) * height * 4);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            int row = std::clamp(y - Edge, 0, sprite.drawnHeight - 1), column = std::clamp(x - Edge, 0, sprite.drawnWidth - 1);
            std::memcpy(&pixels[(static_cast<size_t>(y) * width + x) * 4],
                        &from[(static_cast<size_t>(row) * sprite.drawnWidth + column) * 4], 4);
        }
    return PackedPixels::Pack(width, height, PixelBlocks::Encode(width, height, std::move(pixels)), PackedPixels::Form::Blocks);
}
}  // namespace

std::string FileNameOf(const Sprite& sprite) {
    return Compose(sprite.name, "-", ContentKey().Add(sprite.key).Add(Version).Text(), Extension);
}

int WriteMissingFiles(const std::vector<Sprite>& sprites, const Drawing& drawing, const Path& cache, const Path& folder) {
    std::filesystem::create_directories(cache / Version);
    std::vector<const Sprite*> missing;
    for (const Sprite& sprite : sprites)
        if (!std::filesystem::exists(folder / FileNameOf(sprite)))
            missing.push_back(&sprite);
    InParallel(missing.size(), [&](size_t i) {
        std::string name = FileNameOf(*missing[i]);
        Path cached = cache / Version / name;
        if (!std::filesystem::exists(cached))
            WriteFile(cached, MakeFile(*missing[i], drawing));
        WriteFile(folder / name, ReadFile(cached));
    });
    return static_cast<int>(missing.size());
}

void RemoveOtherFiles(const std::vector<Sprite>& sprites, const Path& folder) {
    std::set<std::string> names;
    for (const Sprite& sprite : sprites)
        names.insert(FileNameOf(sprite));
    for (auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == Extension && !names.contains(entry.path().filename()))
            std::filesystem::remove(entry);
}
