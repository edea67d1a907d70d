#include "Pages.h"

#include "Parallel.h"
#include "Utility/Log.h"
#include "Utility/PackedPixels.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <map>
#include <set>

namespace {
constexpr int LargestSide = 2048;
constexpr int Edge = 2;
constexpr const char* PageExtension = ".page";

// The upper outline of what lies on a page already; the next sprite goes where it ends highest up.
class Skyline {
public:
    bool Place(int width, int height, int& x, int& y) {
        size_t best = _steps.size();
        int bestBottom = INT_MAX;
        for (size_t i = 0; i < _steps.size(); ++i)
            if (int top = TopFor(i, width); top >= 0 && top + height <= LargestSide && top + height < bestBottom) {
                best = i;
                bestBottom = top + height;
            }
        if (best == _steps.size())
            return false;
        x = _steps[best].x;
        y = bestBottom - height;
        Cover(best, width, bestBottom);
        return true;
    }

private:
    struct Step {
        int x, width, y;
    };

    // Where something this wide would lie, if it began at that step; -1 when it is too wide.
    int TopFor(size_t step, int width) const {
        if (_steps[step].x + width > LargestSide)
            return -1;
        int top = 0;
        for (int covered = 0; covered < width; covered += _steps[step++].width)
            top = std::max(top, _steps[step].y);
        return top;
    }

    void Cover(size_t step, int width, int bottom) {
        Step added{_steps[step].x, width, bottom};
        int left = width;
        while (left > 0) {
            int part = std::min(left, _steps[step].width);
            left -= part;
            _steps[step].x += part;
            _steps[step].width -= part;
            if (_steps[step].width == 0)
                _steps.erase(_steps.begin() + static_cast<ptrdiff_t>(step));
        }
        _steps.insert(_steps.begin() + static_cast<ptrdiff_t>(step), added);
    }

    std::vector<Step> _steps{{0, LargestSide, 0}};
};

std::vector<Page> LayOutSubject(std::vector<const Sprite*> sprites) {
    std::stable_sort(sprites.begin(), sprites.end(),
                     [](auto* a, auto* b) { return std::tie(b->drawnHeight, b->drawnWidth) < std::tie(a->drawnHeight, a->drawnWidth); });
    std::vector<Page> pages;
    std::vector<Skyline> skylines;
    for (const Sprite* sprite : sprites) {
        int width = sprite->drawnWidth + 2 * Edge, height = sprite->drawnHeight + 2 * Edge, x = 0, y = 0;
        if (width > LargestSide || height > LargestSide)
            throw std::runtime_error(Compose(sprite->path.string(), " is larger than a page"));
        size_t number = 0;
        while (number < pages.size() && !skylines[number].Place(width, height, x, y))
            ++number;
        if (number == pages.size()) {
            pages.push_back({.subject = sprite->subject, .number = static_cast<int>(number)});
            skylines.emplace_back().Place(width, height, x, y);
        }
        Page& page = pages[number];
        page.width = std::max(page.width, x + width);
        page.height = std::max(page.height, y + height);
        page.sprites.push_back({sprite, x + Edge, y + Edge});
    }
    return pages;
}

std::string DrawPage(const Page& page, const Drawing& drawing) {
    std::vector<uint8_t> pixels(static_cast<size_t>(page.width) * page.height * 4);
    for (auto& [sprite, left, top] : page.sprites) {
        std::vector<uint8_t> from = drawing.PixelsOf(*sprite);
        int width = sprite->drawnWidth, height = sprite->drawnHeight;
        for (int y = -Edge; y < height + Edge; ++y) {
            const uint8_t* source = &from[static_cast<size_t>(std::clamp(y, 0, height - 1)) * width * 4];
            uint8_t* target = &pixels[(static_cast<size_t>(top + y) * page.width + left) * 4];
            std::memcpy(target, source, static_cast<size_t>(width) * 4);
            for (int i = 1; i <= Edge; ++i) {
                std::memcpy(target - i * 4, source, 4);
                std::memcpy(target + (width - 1 + i) * 4, source + (width - 1) * 4, 4);
            }
        }
    }
    return PackedPixels::Pack(page.width, page.height, pixels.data());
}
}  // namespace

std::string Page::FileName() const {
    ContentKey key;
    key.Add(width).Add(height);
    for (auto& [sprite, x, y] : sprites)
        key.Add(sprite->key).Add(x).Add(y);
    return Compose(subject, "-", number, "-", key.Text(), PageExtension);
}

std::vector<Page> LayOut(const std::vector<Sprite>& sprites) {
    std::map<std::string, std::vector<const Sprite*>> subjects;
    for (const Sprite& sprite : sprites)
        subjects[sprite.subject].push_back(&sprite);
    std::vector<Page> pages;
    for (auto& [subject, ofSubject] : subjects)
        for (Page& page : LayOutSubject(ofSubject))
            pages.push_back(std::move(page));
    return pages;
}

int WriteMissingPages(const std::vector<Page>& pages, const Drawing& drawing, const Path& folder) {
    std::atomic<int> made = 0;
    InParallel(pages.size(), [&](size_t i) {
        Path path = folder / pages[i].FileName();
        if (std::filesystem::exists(path))
            return;
        WriteFile(path, DrawPage(pages[i], drawing));
        ++made;
    });
    return made;
}

void RemoveOtherPages(const std::vector<Page>& pages, const Path& folder) {
    std::set<std::string> names;
    for (const Page& page : pages)
        names.insert(page.FileName());
    for (auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == PageExtension && !names.contains(entry.path().filename()))
            std::filesystem::remove(entry);
}
