#include "Server/Bundles.h"

#include "Utility/Files/FileUtils.h"
#include "Utility/Resources.h"

#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {
std::string LevelsFolder() { return Resources::Folder() + "/Server/levels"; }

// Returns the names of the files, and when each was changed last.
std::map<std::string, fs::file_time_type> ListFiles() {
    std::map<std::string, fs::file_time_type> files;
    std::error_code error;
    for (auto& entry : fs::directory_iterator(LevelsFolder(), error))
        if (entry.is_regular_file(error) && entry.path().extension() == ".json")
            files[entry.path().filename().string()] = entry.last_write_time(error);
    return files;
}

// Returns a zip archive with all files.
std::string PackFiles() {
    zip_error_t error;
    zip_error_init(&error);
    auto* buffer = zip_source_buffer_create(nullptr, 0, 0, &error);
    auto* archive = buffer ? zip_open_from_source(buffer, ZIP_TRUNCATE, &error) : nullptr;
    if (!archive)
        throw std::runtime_error("the levels can't be packed");
    zip_source_keep(buffer);
    std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> bufferOwner(buffer, zip_source_free);

    std::map<std::string, std::string> texts;  // must exist until the archive is closed
    for (auto& [name, time] : ListFiles()) {
        auto& text = texts[name] = FileUtils::ReadFromFile(LevelsFolder(), name).value_or("");
        zip_file_add(archive, name.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), ZIP_FL_OVERWRITE);
    }
    if (zip_close(archive) != 0) {
        zip_discard(archive);
        throw std::runtime_error("the levels can't be packed");
    }

    zip_source_open(buffer);
    zip_source_seek(buffer, 0, SEEK_END);
    std::string bytes(static_cast<size_t>(zip_source_tell(buffer)), '\0');
    zip_source_seek(buffer, 0, SEEK_SET);
    zip_source_read(buffer, bytes.data(), bytes.size());
    zip_source_close(buffer);
    return bytes;
}
}  // namespace

int Bundles::Version() {
    uint64_t version = 0;
    for (auto& [name, time] : ListFiles())
        version = version * 31 + std::hash<std::string>()(name) + static_cast<uint64_t>(time.time_since_epoch().count());
    return version == 0 ? 0 : static_cast<int>(version % 1'000'000'000) + 1;
}

// Sends the changed levels and settings to the game as a zip archive. Answers 404 if there are none.
OutgoingAnswer Bundles::Answer(std::string_view path) {
    bool isForLevels = path.starts_with("/quilted_lantern/bundles/v") && path.ends_with("/levels");
    if (!isForLevels || Version() == 0)
        return {.status = 404};
    return {.headers = {{"Content-Type", "application/zip"}}, .body = PackFiles()};
}
