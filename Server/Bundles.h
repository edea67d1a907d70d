#pragma once

#include "Server/HttpServer.h"

// Newer levels and settings for the game, without a new build: whatever lies in assets/Server/levels when a player logs in.
// A file there goes before the game's own of the same name.
class Bundles {
public:
    static int Version();  // another one after every change; 0 when nothing lies there
    static OutgoingAnswer Answer(std::string_view path);  // "/quilted_lantern/bundles/v3/Android/levels"
};
