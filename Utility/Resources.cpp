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
    auto programFolder = fs::read_symlink("/proc/self/exe", error).parent_path();
    auto workingFolder = fs::current_path(error);

    // Search in both folders and in all folders above them.
    for (auto& start : {programFolder, workingFolder}) {
        for (auto parent = start; !parent.empty(); parent = parent.parent_path()) {
            for (const char* name : {"assets", INSTALLED_ASSETS}) {
                auto assets = parent / name;
                if (fs::exists(assets / "Resources", error))
                    return assets.string();
            }
            if (parent == parent.root_path())  // the root is its own parent
                break;
        }
    }
    return "assets";
}
}  // namespace

void Resources::SetFolder(std::string_view newFolder) {
    std::call_once(folderFound, [] {});  // so that Folder() doesn't search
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
    if (!FileUtils::IsSafeRelativePath(resource))  // names may come from downloaded data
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
