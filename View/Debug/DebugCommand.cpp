/*
 * Collects the buttons that DEBUG_COMMAND registers during static initialization, and hands out
 * sorted copies.
 */
#include "View/Debug/DebugCommand.h"

#include <algorithm>
#include <string_view>

static auto& Commands() {
    // Created on first use, since other files may register before this file's statics exist.
    static auto& commands = *new std::vector<DebugButtonData>;
    return commands;
}

bool DebugButtonData::Register(const DebugButtonData& command) {
    Commands().push_back(command);
    return true;
}

std::vector<DebugButtonData> DebugButtonData::All() {
    auto commands = Commands();
    std::ranges::sort(commands, {}, [](auto& command) { return std::string_view(command.Title); });
    return commands;
}
