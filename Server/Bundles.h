#pragma once

#include "Server/HttpServer.h"

// Sends the level and settings files in assets/Server/levels to the game, which asks for them at each login. There, each file replaces the
// game's own file of the same name. So levels can be changed without a new build.
class Bundles {
public:
    static int Version();  // different after every change; 0 if there are no files
    static OutgoingAnswer Answer(std::string_view path);  // such as "/quilted_lantern/bundles/v3/Android/levels"
};
