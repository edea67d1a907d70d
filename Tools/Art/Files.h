#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

using Path = std::filesystem::path;

std::string ReadFile(const Path& path);
// Replaces the file in one step, so that other programs never read a half-written file. Doesn't sync to the disk: after a crash, a lost
// file is simply made again.
void WriteFile(const Path& path, std::string_view text);
// Returns the cache folder of this user, which all checkouts share, or a folder in `fallback` if the user has no home folder.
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
