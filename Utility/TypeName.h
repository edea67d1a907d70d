#pragma once

#include <string_view>

// Returns the name of a type without its namespace: TypeName<GeneralSettings>() is "GeneralSettings".
template <class T>
constexpr std::string_view TypeName() {
    std::string_view name = __PRETTY_FUNCTION__;
    name = name.substr(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]"));  // g++ writes "[with T = Name; ...]"
    size_t space = name.rfind("::");
    return space == std::string_view::npos ? name : name.substr(space + 2);
}
