#include "Utility/Resources.h"

#include "Utility/Files/FileUtils.h"
#include "Utility/Log.h"

#include <filesystem>
#include <fstream>
#include <mutex>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {
std::string folder;
std::once_flag folderFound;

// The files are in assets/ of the checkout, or below the prefix that the game is installed to. The build defines INSTALLED_ASSETS.
std::string FindFolder() {
    std::error_code error;
    for (auto start : {fs::read_symlink("/proc/self/exe", error).parent_path(), fs::current_path(error)})
        for (auto place = start; !place.empty(); place = place.parent_path()) {
            for (const char* name : {"assets", INSTALLED_ASSETS})
                if (fs::exists(place / name / "Resources", error))
                    return (place / name).string();
            if (place == place.root_path())
                break;
        }
    return "assets";
}
}  // namespace

void Resources::SetFolder(std::string_view newFolder) {
    std::call_once(folderFound, [] {});
    folder = newFolder;
}

const std::string& Resources::Folder() {
    std::call_once(folderFound, [] { folder = FindFolder(); });
    return folder;
}

std::string Resources::AtlasFolder() {
    std::error_code error;
    auto installed = Folder() + "/Atlas";
    return fs::exists(installed, error) ? installed : Folder() + "/../build/Atlas";
}

std::string Resources::PathOf(std::string_view resource) {
    if (!FileUtils::StaysInside(resource))  // names may come from downloaded data
        throw std::runtime_error(Compose("\"", resource, "\" is no path of a resource"));
    return Compose(Folder(), "/Resources/", resource, ".json");
}

bool Resources::Exists(std::string_view resource) {
    std::error_code error;
    return fs::is_regular_file(PathOf(resource), error);
}

std::string Resources::Read(std::string_view resource) {
    std::ifstream file(PathOf(resource), std::ios::binary);
    if (!file)
        throw std::runtime_error(Compose("there is no resource \"", resource, "\""));
    std::ostringstream text;
    text << file.rdbuf();
    return std::move(text).str();
}
