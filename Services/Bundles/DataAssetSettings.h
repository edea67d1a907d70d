#pragma once

#include "Services/Bundles/AssetBundleManager.h"
#include "Utility/Json.h"
#include "Utility/Record.h"
#include "Utility/TypeName.h"

// What the game's makers tune: a record that says its defaults, and a file "Settings/NAME" that overrides them; one from
// the downloaded bundle goes before it. Read at its first use, the same for the whole run.
template <class T>
class DataAssetSettings {
public:
    static const T& Instance() {
        static const T instance = [] {
            std::string name(TypeName<T>()), builtIn = "Settings/" + name;
            if (!AssetBundleManager::HasLevelData(name, builtIn))
                return T{};
            return FromJson<T>(AssetBundleManager::ReadLevelData(name, builtIn));
        }();
        return instance;
    }
};
