#pragma once

#include <vector>

// A button of the developers' menu. A feature enters its own beside what it changes; the place is that in the menu:
//
//     DEBUG_COMMAND(2, "Add Stars", [] { WalletModel::Instance().AddStars(50); })
struct DebugButtonData {
    int place = 0;
    const char* Title = "";
    void (*Callback)() = nullptr;

    static bool Enter(const DebugButtonData& command);
    static std::vector<DebugButtonData> All();  // in their order
};

#define DEBUG_COMMAND(place, title, ...) static const bool isDebugCommand##place = DebugButtonData::Enter({place, title, __VA_ARGS__});
