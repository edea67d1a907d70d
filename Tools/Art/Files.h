#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

using Path = std::filesystem::path;

std::string ReadFile(const Path& path);
// Replaces the file in one step, so that another program never reads a part of it. Doesn't sync to the disk, because every file can be made
// again.
void WriteFile(const Path& path, std::string_view text);
// Returns the folder in the user's cache that all checkouts share; below `fallback` for a user without a home folder.
Path CacheFolder(const Path& fallback);

// A hash of some content, the same on every machine. Used for file names.
class ContentKey {
public:
    ContentKey& Add(std::string_view text);
    ContentKey& Add(int number) { return Add(std::to_string(number)); }
    std::string Text() const;

private:
    uint64_t _hash = 0xcbf29ce484222325u;
};
