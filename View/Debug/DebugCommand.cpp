#include "View/Debug/DebugCommand.h"

#include <algorithm>

static std::vector<DebugButtonData>& Commands() {
    static auto& commands = *new std::vector<DebugButtonData>;
    return commands;
}

bool DebugButtonData::Enter(const DebugButtonData& command) {
    auto& all = Commands();
    auto next = std::upper_bound(all.begin(), all.end(), command, [](auto& a, auto& b) { return a.place < b.place; });
    all.insert(next, command);
    return true;
}

const std::vector<DebugButtonData>& DebugButtonData::All() { return Commands(); }
