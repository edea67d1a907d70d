#pragma once

#include "Services/Bundles/AssetBundleManager.h"
#include "Utility/Record.h"
#include "Utility/TypeName.h"

// What the game's makers tune: a record that says its defaults, and a file "Settings/NAME" that overrides them; one from
// the downloaded bundle goes before it. Read at its first use, the same for the whole run.
template <class T>
class DataAssetSettings {
public:
    static const T& Instance() {
        static const T instance = [] {
            T settings;
            if (!AssetBundleManager::ReadDownloaded(TypeName<T>(), &settings, *TypeOf<T>())) {
                settings = T{};
                AssetBundleManager::ReadBuiltIn("Settings/", TypeName<T>(), &settings, *TypeOf<T>());
            }
            return settings;
        }();
        return instance;
    }
};

// As above, but never from a downloaded bundle: a file "TempSettings/NAME" that came with the game.
template <class T>
class TempDataAsset {
public:
    static const T& Instance() {
        static const T instance = [] {
            T settings;
            AssetBundleManager::ReadBuiltIn("TempSettings/", TypeName<T>(), &settings, *TypeOf<T>());
            return settings;
        }();
        return instance;
    }
};
