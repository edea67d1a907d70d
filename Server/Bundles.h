#pragma once

#include "Server/HttpServer.h"

// Sends changed levels and settings to the game, without a new build. They are the files in assets/Server/levels at the time of a login.
// Each replaces the game's own file of the same name.
class Bundles {
public:
    static int Version();  // different after every change; 0 if there are no files
    static OutgoingAnswer Answer(std::string_view path);  // such as "/quilted_lantern/bundles/v3/Android/levels"
};
