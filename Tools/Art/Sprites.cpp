#include "Sprites.h"

#include "Utility/Log.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <stdexcept>

namespace {
// The text of recipes.svg and ranks.svg, which all sprites may use.
using SharedFiles = std::map<std::string, std::string, std::less<>>;

void CheckReferences(const Sprite& sprite, std::string_view text, const SharedFiles& shared) {
    constexpr std::string_view Mark = ".svg#";
    auto isPartOfName = [](char letter) {
        return std::isalnum(static_cast<unsigned char>(letter)) || std::string_view("_-./").find(letter) != std::string_view::npos;
    };
    for (size_t mark = text.find(Mark); mark != std::string_view::npos; mark = text.find(Mark, mark + 1)) {
        size_t start = mark, piece = mark + Mark.size(), end = piece;
        while (start > 0 && isPartOfName(text[start - 1]))
            --start;
        while (end < text.size() && isPartOfName(text[end]))
            ++end;
        auto file = shared.find(text.substr(start, piece - 1 - start));
        if (file == shared.end() || file->second.find(Compose("id=\"", text.substr(piece, end - piece), "\"")) == std::string::npos)
            throw std::runtime_error(Compose(sprite.path.string(), ": there is no ", text.substr(start, end - start)));
    }
}
}  // namespace

std::vector<Sprite> FindSprites(const Path& folder) {
    SharedFiles shared;
    ContentKey sharedKey;
    for (const char* name : {"recipes.svg", "ranks.svg"})
        sharedKey.Add(shared[name] = ReadFile(folder / name));

    std::vector<Sprite> sprites;
    std::map<std::string, Path> paths;
    for (auto& subject : std::filesystem::directory_iterator(folder)) {
        if (!subject.is_directory())
            continue;
        for (auto& entry : std::filesystem::directory_iterator(subject)) {
            if (entry.path().extension() != ".svg")
                continue;
            Sprite sprite{.name = entry.path().stem(), .subject = subject.path().filename(), .path = entry.path()};
            if (auto [known, isNew] = paths.emplace(sprite.name, sprite.path); !isNew)
                throw std::runtime_error(
                    Compose("two sprites are called ", sprite.name, ": ", known->second.string(), " and ", sprite.path.string()));
            std::string text = ReadFile(sprite.path);
            CheckReferences(sprite, text, shared);
            sprite.key = ContentKey(sharedKey).Add(text).Text();
            sprites.push_back(std::move(sprite));
        }
    }
    std::sort(sprites.begin(), sprites.end(), [](auto& a, auto& b) { return std::tie(a.subject, a.name) < std::tie(b.subject, b.name); });
    return sprites;
}
