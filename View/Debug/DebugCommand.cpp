#include "View/Debug/DebugCommand.h"

#include "Utility/ByPlace.h"

static auto& Commands() {
    static auto& commands = *new ByPlace<DebugButtonData>("developers' menu");
    return commands;
}

bool DebugButtonData::Enter(const DebugButtonData& command) { return Commands().Enter(command.place, command.Title, command); }

std::vector<DebugButtonData> DebugButtonData::All() { return Commands().Values(); }
