#include "Engine/Templates/ComponentTable.h"

#include <map>

namespace {
// All registered components. Filled before main(), in no particular order.
std::map<std::string_view, const ComponentTable*>& Tables() {
    static std::map<std::string_view, const ComponentTable*> tables;
    return tables;
}
}  // namespace

bool ComponentTable::Register(const ComponentTable& table) {
    Tables()[table.name] = &table;
    return true;
}

const ComponentTable* ComponentTable::Find(std::string_view name) {
    auto found = Tables().find(name);
    return found == Tables().end() ? nullptr : found->second;
}

std::vector<std::string_view> ComponentTable::Names() {
    std::vector<std::string_view> names;
    for (auto& [name, table] : Tables())
        names.push_back(name);
    return names;
}

// Returns the table of the class with this name if the component is of that class or derived from it, otherwise null.
const ComponentTable* ComponentTable::FindOn(Component& component, std::string_view name) {
    auto* table = Find(name);
    return table && table->is(component) ? table : nullptr;
}

const ComponentMember* ComponentTable::FindMember(std::string_view member) const {
    for (auto* table = this; table; table = Find(table->base))
        for (size_t i = 0; i < table->count; ++i)
            if (table->members[i].name == member)
                return &table->members[i];
    return nullptr;
}
