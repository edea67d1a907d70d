#pragma once

#include <string>
#include <string_view>
#include <vector>

// What ships with the game: files under assets/, found by their path there. Free of the scene, so that tools and the
// rules can use it too.
class Resources {
public:
    // Where assets/ lies. Found by itself beside the program or above the working folder.
    static void SetFolder(std::string_view folder);
    static const std::string& Folder();

    // A resource is "Settings/GeneralSettings", a file assets/Resources/Settings/GeneralSettings.json.
    static std::string PathOf(std::string_view resource);
    static bool Exists(std::string_view resource);
    static std::string Read(std::string_view resource);  // throws when there is none
};
