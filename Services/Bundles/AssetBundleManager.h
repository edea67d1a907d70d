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

// Newer levels and settings than those that came with the game: an archive of files by name. It may come from outside, so
// names, counts and sizes are checked when it is opened.
class AssetBundle {
public:
    static std::shared_ptr<const AssetBundle> Open(std::string_view archive);  // throws when something is off with it

    // "Level12", "GeneralSettings". Nothing when the bundle brings none.
    std::optional<std::string> Read(std::string_view name) const;

private:
    std::map<std::string, std::string, std::less<>> _files;
};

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
    static inline std::string ContentHost;  // "https://…/", where downloaded bundles come from

    // Brings this version, from the device if it was here before. Without one, and after a failure, the game plays on with
    // what it came with. Version 0: there is none. One that takes longer than so many seconds is kept for the next start.
    static Routine InitializeAssetBundle(std::string bundleName, int version, double seconds = 180);

    static std::shared_ptr<const AssetBundle> LoadAssetBundle(std::string_view bundleName);  // none when it isn't there
    static void Register(std::string_view bundleName, std::shared_ptr<const AssetBundle> bundle);
    static uint32_t NumberOfChanges() { return changes.load(std::memory_order_relaxed); }  // of bundles that came or went
    static std::string GetAssetBundleUrlSuffix(int version, std::string_view bundleName);

    // Reads a settings record. False when the bundle brings none, or one that can't be read or has a fault, which is
    // reported: the record may then be half read, and the one that came with the game counts.
    using FindFault = std::string (*)(const void* settings);  // empty: there is none
    static bool ReadDownloaded(std::string_view name, void* settings, const ValueType& type, FindFault findFault = nullptr);
    // Without a file the record keeps its defaults. Throws when there is one that can't be read.
    static void ReadBuiltIn(std::string_view folder, std::string_view name, void* settings, const ValueType& type);
    // Whether there is such a level or settings file, in the bundle or built in.
    static bool HasLevelData(std::string_view name, std::string_view builtIn);

private:
    static inline std::atomic<uint32_t> changes = 0;
};
