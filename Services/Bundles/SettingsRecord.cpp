#include "Services/Bundles/SettingsRecord.h"

#include <algorithm>

static std::vector<SettingsRecord>& Known() {
    static std::vector<SettingsRecord> records;
    return records;
}

bool SettingsRecord::Add(const SettingsRecord& record) {
    Known().push_back(record);
    return true;
}

std::vector<SettingsRecord> SettingsRecord::All() {
    auto records = Known();
    std::sort(records.begin(), records.end(), [](auto& a, auto& b) { return a.name < b.name; });
    return records;
}
