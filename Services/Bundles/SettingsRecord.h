#pragma once

#include "Utility/FunctionRef.h"
#include "Utility/Record.h"

// Describes a type of settings record. All() returns all types of the program, for tests and tools. The types register themselves (see
// DataAssetSettings).
struct SettingsRecord {
    std::string_view name;
    const ValueType* type = nullptr;
    void (*withNew)(FunctionRef<void(void* settings)> use) = nullptr;
    // Returns what is wrong with the record, or an empty text. This pointer is null if the record has no check.
    std::string (*findFault)(const void* settings) = nullptr;

    static bool Add(const SettingsRecord& record);
    static std::vector<SettingsRecord> All();  // sorted by name
};
