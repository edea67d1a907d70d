#pragma once

#include <string_view>
#include <typeinfo>

// Returns the name of the object's class for messages, such as "UserModel".
template <class T>
std::string_view ClassNameOf(const T& object) {
    std::string_view name = typeid(object).name();  // "9UserModel"
    name.remove_prefix(name.find_first_not_of("0123456789"));
    return name;
}
