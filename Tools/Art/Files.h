#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

using Path = std::filesystem::path;

std::string ReadFile(const Path& path);
// Whoever reads meanwhile sees the old file or the new one, never a part. Not synced to the disk: all can be made again.
void WriteFile(const Path& path, std::string_view text);
// Where drawn sprites outlive this checkout; below `fallback` for a user without a home.
Path CacheFolder(const Path& fallback);

// The name of some content: the same content has the same one on every machine.
class ContentKey {
public:
    ContentKey& Add(std::string_view text);
    ContentKey& Add(int number) { return Add(std::to_string(number)); }
    std::string Text() const;

private:
    uint64_t _hash = 0xcbf29ce484222325u;
};
