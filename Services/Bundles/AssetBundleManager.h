#pragma once

#include "Engine/Routines/Routine.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct ValueType;

// A downloaded archive with levels and settings that are newer than those of the game. Names, number and sizes of its files are checked
// when it is opened, because the archive comes from outside.
class AssetBundle {
public:
    static std::shared_ptr<const AssetBundle> Open(std::string_view archive);  // throws if the archive is damaged or not allowed

    // Returns the text of a file such as "Level12" or "GeneralSettings", or nothing if the bundle doesn't contain it.
    std::optional<std::string> Read(std::string_view name) const;

private:
    std::map<std::string, std::string, std::less<>> _files;
};

// Downloads bundles, and reads level and settings files from them. LoadAssetBundle() can be called from any thread.
class AssetBundleManager {
public:
    static constexpr std::string_view LevelBundleName = "levels";

#if defined(__ANDROID__)
    static constexpr std::string_view Platform = "Android";
#elif defined(__APPLE__)
    static constexpr std::string_view Platform = "IPhonePlayer";
#else
    static constexpr std::string_view Platform = "Desktop";
#endif
    static inline std::string ContentHost;  // "https://…/", the address that bundles are downloaded from

    // Loads this version of the bundle from the device, or else downloads it. After a failure the game continues with the files that
    // it came with. Does nothing for version 0. If the download takes longer than `seconds`, it goes on in the background, and the
    // bundle is used from the next start of the game.
    static Routine InitializeAssetBundle(std::string bundleName, int version, double seconds = 180);

    static std::shared_ptr<const AssetBundle> LoadAssetBundle(std::string_view bundleName);  // null if it isn't loaded
    static void Register(std::string_view bundleName, std::shared_ptr<const AssetBundle> bundle);
    static uint32_t NumberOfChanges() { return changes.load(std::memory_order_relaxed); }  // grows whenever settings may have changed
    static std::string GetAssetBundleUrlSuffix(int version, std::string_view bundleName);

    // Reads a settings record from the bundle. Returns false if the bundle has no such file. Also returns false, and reports the error, if
    // the file is damaged or invalid. The record may be partly filled then, so use the built-in settings instead.
    using FindFault = std::string (*)(const void* settings);  // returns an empty text if the settings are valid
    static bool ReadDownloaded(std::string_view name, void* settings, const ValueType& type, FindFault findFault = nullptr);
    // Reads a settings record that came with the game. Leaves it unchanged if there is no file. Throws if the file can't be read.
    static void ReadBuiltIn(std::string_view folder, std::string_view name, void* settings, const ValueType& type);
    // Returns whether the bundle or the game itself contains this level or settings file.
    static bool HasLevelData(std::string_view name, std::string_view builtIn);

private:
    static inline std::atomic<uint32_t> changes = 0;
};
