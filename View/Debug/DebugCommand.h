#pragma once

#include <vector>

// A button of the developers' menu. Each feature registers its own buttons in its own folder:
//
//     DEBUG_COMMAND("Add Stars", [] { WalletModel::Instance().AddStars(50); })
struct DebugButtonData {
    const char* Title = "";
    void (*Callback)() = nullptr;

    static bool Register(const DebugButtonData& command);
    static std::vector<DebugButtonData> All();  // sorted by title
};

#define DEBUG_COMMAND(title, ...) DEBUG_COMMAND_IN_LINE(__LINE__, title, __VA_ARGS__)
#define DEBUG_COMMAND_IN_LINE(line, title, ...) DEBUG_COMMAND_WITH_NUMBER(line, title, __VA_ARGS__)
#define DEBUG_COMMAND_WITH_NUMBER(number, title, ...) \
    static const bool isDebugCommand##number = DebugButtonData::Register({title, __VA_ARGS__});
