#pragma once

#include "Utility/FunctionRef.h"
#include "Utility/Record.h"

// Every settings record of the program, for whoever looks at all of them. They enter themselves (see DataAssetSettings).
struct SettingsRecord {
    std::string_view name;
    const ValueType* type = nullptr;
    void (*withNew)(FunctionRef<void(void* settings)> use) = nullptr;
    std::string (*findFault)(const void* settings) = nullptr;  // null: such a record can't be wrong

    static bool Add(const SettingsRecord& record);
    static std::vector<SettingsRecord> All();  // by name
};
