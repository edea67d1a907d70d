#pragma once

#include "Services/Bundles/AssetBundleManager.h"
#include "Services/Bundles/SettingsRecord.h"
#include "Utility/Record.h"
#include "Utility/TypeName.h"

// What the game's makers tune: a record that says its defaults, a file "Settings/NAME" that overrides them, and one from the
// downloaded bundle that overrides both. A record may have a `std::string ValidateSettings() const` that says what is wrong
// with it: a downloaded file with a fault doesn't count. Read at its first use, the same for the whole run.
template <class T>
class DataAssetSettings {
public:
    DataAssetSettings() { static_cast<void>(&isKnown); }

    static const T& Instance() {
        static const T instance = [] {
            T builtIn;
            AssetBundleManager::ReadBuiltIn("Settings/", TypeName<T>(), &builtIn, *TypeOf<T>());
            T settings = builtIn;
            return AssetBundleManager::ReadDownloaded(TypeName<T>(), &settings, *TypeOf<T>(), FaultFinder()) ? settings : builtIn;
        }();
        return instance;
    }

private:
    static constexpr AssetBundleManager::FindFault FaultFinder() {
        if constexpr (requires(const T& settings) { settings.ValidateSettings(); })
            return [](const void* settings) { return static_cast<const T*>(settings)->ValidateSettings(); };
        else
            return nullptr;
    }

    static inline const bool isKnown = SettingsRecord::Add({TypeName<T>(), TypeOf<T>(),
                                                            [](FunctionRef<void(void*)> use) {
                                                                T settings;
                                                                use(&settings);
                                                            },
                                                            FaultFinder()});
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
