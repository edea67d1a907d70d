#pragma once

#include "Services/Bundles/AssetBundleManager.h"
#include "Services/Bundles/SettingsRecord.h"
#include "Utility/Record.h"
#include "Utility/TypeName.h"

#include <utility>

// Base class of the settings records. The values come from three places, of which the last one wins: the defaults in the record, the file
// "Settings/NAME" of the game, and a file in the downloaded bundle. A record may define `std::string ValidateSettings() const`, which
// returns what is wrong with it, or an empty text. A downloaded file that fails this check is ignored. The files are read on first use,
// and again after another bundle was loaded.
template <class T>
class DataAssetSettings {
public:
    DataAssetSettings() { static_cast<void>(&isKnown); }

    // Always returns the same object, so references to it see newer values, too. Main thread only.
    static const T& Instance() {
        static Cache cache{AssetBundleManager::NumberOfChanges(), Load(), {}};
        if (cache.bundleChanges != AssetBundleManager::NumberOfChanges())
            cache.Reload();
        return cache.settings;
    }

private:
    struct Cache {
        uint32_t bundleChanges;
        T settings;
        std::vector<T> earlier;  // keeps the old lists in memory, because other code may still hold references into them

        void Reload() {
            auto newSettings = Load();
            bundleChanges = AssetBundleManager::NumberOfChanges();
            if (!SameRecords(newSettings, settings))
                earlier.push_back(std::exchange(settings, std::move(newSettings)));
        }
    };

    static T Load() {
        T builtIn;
        AssetBundleManager::ReadBuiltIn("Settings/", TypeName<T>(), &builtIn, *TypeOf<T>());
        T settings = builtIn;
        return AssetBundleManager::ReadDownloaded(TypeName<T>(), &settings, *TypeOf<T>(), FaultFinder()) ? settings : builtIn;
    }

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

// Like DataAssetSettings, but for settings that are never downloaded. The values come from the record and from the file "TempSettings/NAME"
// of the game.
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
