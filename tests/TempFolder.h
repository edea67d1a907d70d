#pragma once

#include "Utility/Files/FileUtils.h"
#include "Utility/Files/Preferences.h"

#include <filesystem>
#include <stdlib.h>

// An empty data folder for the player of one test. The destructor removes it.
class TempFolder {
public:
    TempFolder() {
        char name[] = "/tmp/quilted-lantern-test-XXXXXX";
        path = mkdtemp(name);
        FileUtils::SetDataFolder(path);
        Preferences::Reload();
    }
    ~TempFolder() {
        Preferences::Flush();
        std::error_code error;
        std::filesystem::remove_all(path, error);
    }

    std::string path;
};
