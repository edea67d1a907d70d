#pragma once

#include "Services/Bundles/AssetBundleManager.h"
#include "Services/Bundles/SettingsRecord.h"
#include "Utility/Record.h"
#include "Utility/TypeName.h"

#include <utility>

// What the game's makers tune: a record that says its defaults, a file "Settings/NAME" that overrides them, and one from the
// downloaded bundle that overrides both. A record may have a `std::string ValidateSettings() const` that says what is wrong
// with it: a downloaded file with a fault doesn't count. Read at its first use, and once more when another bundle has come.
template <class T>
class DataAssetSettings {
public:
    DataAssetSettings() { static_cast<void>(&isKnown); }

    // Always the same record: whoever holds it sees newer values, too. Main thread only.
    static const T& Instance() {
        static Held held{AssetBundleManager::NumberOfChanges(), Load(), {}};
        if (held.change != AssetBundleManager::NumberOfChanges())
            held.Renew();
        return held.settings;
    }

private:
    struct Held {
        uint32_t change;
        T settings;
        std::vector<T> earlier;  // their lists stay where they are: somebody may still hold an entry

        void Renew() {
            auto newer = Load();
            change = AssetBundleManager::NumberOfChanges();
            if (!SameRecords(newer, settings))
                earlier.push_back(std::exchange(settings, std::move(newer)));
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
