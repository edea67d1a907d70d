#pragma once

#include <string>
#include <string_view>
#include <vector>

// Reads the files that are shipped with the game in assets/. Doesn't depend on the engine, so tools and the level rules can use it, too.
class Resources {
public:
    // Sets the folder with the game's files. Without this call, it is assets/ in a checkout, or share/games/quilted-lantern of an
    // installed game. It is searched for in the program's folder and all folders above, then in the working folder and all above.
    static void SetFolder(std::string_view folder);
    static const std::string& Folder();

    // Returns the folder with the drawn sprites and atlas.json.
    static std::string AtlasFolder();

    // The name "Settings/GeneralSettings" means the file assets/Resources/Settings/GeneralSettings.json.
    static std::string PathOf(std::string_view resource);
    static bool Exists(std::string_view resource);
    static std::string Read(std::string_view resource);  // throws if it doesn't exist
};
