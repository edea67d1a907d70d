#pragma once

#include <zip.h>

#include <string>
#include <utility>
#include <vector>

// Returns a ZIP archive of these files, as the game would download it.
inline std::string Zip(const std::vector<std::pair<std::string, std::string>>& files) {
    auto* source = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(source);
    auto* zip = zip_open_from_source(source, ZIP_TRUNCATE, nullptr);
    for (auto& [name, text] : files)
        zip_file_add(zip, name.c_str(), zip_source_buffer(zip, text.data(), text.size(), 0), 0);
    zip_close(zip);

    zip_source_open(source);
    zip_source_seek(source, 0, SEEK_END);
    std::string archive(static_cast<size_t>(zip_source_tell(source)), '\0');
    zip_source_seek(source, 0, SEEK_SET);
    zip_source_read(source, archive.data(), archive.size());
    zip_source_close(source);
    zip_source_free(source);
    return archive;
}
