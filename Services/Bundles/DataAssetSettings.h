#pragma once

#include "Utility/Json.h"
#include "Utility/Record.h"
#include "Utility/Resources.h"
#include "Utility/TypeName.h"

// What the game's makers tune: a record that says its defaults, and a file "Settings/NAME" that overrides them. Read at
// its first use, the same for the whole run.
template <class T>
class DataAssetSettings {
public:
    static const T& Instance() {
        static const T instance = [] {
            auto path = "Settings/" + std::string(TypeName<T>());
            return Resources::Exists(path) ? FromJson<T>(Resources::Read(path), {.refuseUnknown = true}) : T{};
        }();
        return instance;
    }
};
