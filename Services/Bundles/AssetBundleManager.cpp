#include "Services/Bundles/AssetBundleManager.h"

#include "Engine/Network/Http.h"
#include "Engine/Singletons/MainThreadUtil.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Bundles/SettingsRecord.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Record.h"
#include "Utility/Resources.h"
#include "Utility/Time/DeviceClock.h"

#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <mutex>
#include <stdexcept>

namespace {
constexpr zip_int64_t MaxFiles = 10'000;
constexpr uint64_t MaxFileBytes = 4 << 20, MaxBundleBytes = 64 << 20;

std::mutex mutex;
std::map<std::string, std::shared_ptr<const AssetBundle>, std::less<>> bundlesByName;

std::string CacheFolder() { return FileUtils::GetFilePath("bundles"); }

// Returns a bundle that was saved on this device, or null if it is missing or damaged.
std::shared_ptr<const AssetBundle> OpenCached(const std::string& file) {
    std::shared_ptr<const AssetBundle> bundle;
    Guard("a kept bundle", [&] {
        if (auto archive = FileUtils::ReadFromFile(CacheFolder(), file))
            bundle = AssetBundle::Open(*archive);
    });
    return bundle;
}

// Saves the bundle on the device and deletes its other versions.
void SaveToCache(const std::string& bundleName, const std::string& file, std::string_view archive) {
    Guard("keeping a bundle", [&] {
        FileUtils::WriteToFile(CacheFolder(), file, archive);
        for (auto& entry : std::filesystem::directory_iterator(CacheFolder())) {
            auto other = entry.path().filename().string();
            if (other != file && other.starts_with(bundleName + "-v"))
                FileUtils::DeleteFile(CacheFolder(), other);
        }
    });
}

// Waits for a slow download in the background. Only saves the bundle: the game has started without it and uses it from the next start.
Routine CacheWhenDownloaded(std::string bundleName, std::string file, HttpCall call) {
    auto answer = co_await call;
    if (!answer.Succeeded())
        co_return;
    bool isValid = Guard("a late bundle", [&] { AssetBundle::Open(answer.body); });
    if (isValid)
        SaveToCache(bundleName, file, answer.body);
}

bool IsPlainName(std::string_view name) {
    return !name.empty() && name.size() < 100 && name.find_first_of("/\\:") == std::string_view::npos && name[0] != '.';
}
}  // namespace

// Throws if the file can't be read completely.
static std::string ReadZipFile(zip_t* zip, zip_uint64_t index, const zip_stat_t& entry) {
    std::string text(entry.size, '\0');
    std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(zip, index, 0), zip_fclose);
    if (!file || zip_fread(file.get(), text.data(), text.size()) != static_cast<zip_int64_t>(text.size()))
        throw std::runtime_error(Compose("a bundle's ", entry.name, " is damaged"));
    return text;
}

// Reads all files of a downloaded zip archive. The archive comes from outside, so first checks the names, the number and the sizes of the
// files.
std::shared_ptr<const AssetBundle> AssetBundle::Open(std::string_view archive) {
    zip_error_t error;
    zip_error_init(&error);
    auto* source = zip_source_buffer_create(archive.data(), archive.size(), 0, &error);
    std::unique_ptr<zip_t, void (*)(zip_t*)> zip(source ? zip_open_from_source(source, ZIP_RDONLY | ZIP_CHECKCONS, &error) : nullptr,
                                                 zip_discard);
    if (!zip) {
        zip_source_free(source);
        std::string reason = zip_error_strerror(&error);
        zip_error_fini(&error);
        throw std::runtime_error("a bundle can't be opened: " + reason);
    }
    auto count = zip_get_num_entries(zip.get(), 0);
    if (count < 1 || count > MaxFiles)
        throw std::runtime_error(Compose("a bundle holds ", count, " files"));

    auto bundle = std::make_shared<AssetBundle>();
    uint64_t totalSize = 0;
    for (zip_uint64_t i = 0; i < static_cast<zip_uint64_t>(count); ++i) {
        zip_stat_t entry;
        bool isAllowed = zip_stat_index(zip.get(), i, 0, &entry) == 0 && (entry.valid & ZIP_STAT_SIZE) && IsPlainName(entry.name) &&
                         entry.size <= MaxFileBytes;
        if (isAllowed)
            totalSize += entry.size;
        if (!isAllowed || totalSize > MaxBundleBytes)
            throw std::runtime_error("a bundle holds a file that doesn't belong there");

        auto text = ReadZipFile(zip.get(), i, entry);
        std::string_view name = entry.name;
        if (name.ends_with(".json"))
            name.remove_suffix(5);
        bundle->_files.emplace(name, std::move(text));
    }
    return bundle;
}

std::optional<std::string> AssetBundle::Read(std::string_view name) const {
    auto found = _files.find(name);
    return found == _files.end() ? std::nullopt : std::optional(found->second);
}

// Loads a bundle, an archive with newer levels and settings: from this device if it was saved there, otherwise from the network.
Routine AssetBundleManager::InitializeAssetBundle(std::string bundleName, int version, double seconds) {
    if (version == 0)
        co_return;

    auto file = Compose(bundleName, "-v", version, ".zip");
    if (auto savedBundle = OpenCached(file)) {
        Register(bundleName, std::move(savedBundle));
        co_return;
    }

    constexpr int MaxAttempts = 3;  // if the downloaded file is damaged
    double deadline = DeviceClock::SecondsSinceStart() + seconds;
    for (int attempt = 0; attempt < MaxAttempts; ++attempt) {
        auto call = Http::Send({.url = ContentHost + GetAssetBundleUrlSuffix(version, bundleName), .seconds = 60, .maxBytes = 64u << 20});
        co_await Until([&] { return call.IsOver() || DeviceClock::SecondsSinceStart() >= deadline; });
        if (!call.IsOver()) {  // don't let the player wait any longer
            MainThreadUtil::Run(CacheWhenDownloaded(std::move(bundleName), std::move(file), std::move(call)));
            co_return;
        }

        auto answer = co_await call;
        if (!answer.Succeeded()) {
            AnalyticsTracker::LogError(Compose("bundle ", bundleName, ": ", answer.status, ' ', answer.message));
            AnalyticsTracker::LogEvent("Failed To load LevelAssetBundle");
            co_return;
        }
        try {
            Register(bundleName, AssetBundle::Open(answer.body));
        } catch (const std::exception& error) {
            LogWarning(error.what());
            continue;
        }
        SaveToCache(bundleName, file, answer.body);
        co_return;
    }
}

std::shared_ptr<const AssetBundle> AssetBundleManager::LoadAssetBundle(std::string_view bundleName) {
    std::lock_guard lock(mutex);
    auto found = bundlesByName.find(bundleName);
    return found == bundlesByName.end() ? nullptr : found->second;
}

// Returns whether the bundle contains settings, and not only levels.
static bool HasSettings(const AssetBundle* bundle) {
    auto records = SettingsRecord::All();
    return bundle && std::any_of(records.begin(), records.end(), [&](auto& record) { return bundle->Read(record.name).has_value(); });
}

void AssetBundleManager::Register(std::string_view bundleName, std::shared_ptr<const AssetBundle> bundle) {
    std::lock_guard lock(mutex);
    auto& current = bundlesByName[std::string(bundleName)];
    bool changesSettings = HasSettings(current.get()) || HasSettings(bundle.get());
    current = std::move(bundle);
    if (changesSettings)
        ++changes;
}

std::string AssetBundleManager::GetAssetBundleUrlSuffix(int version, std::string_view bundleName) {
    return Compose("quilted_lantern/bundles/v", version, "/", Platform, "/", bundleName);
}

// Reads a settings file from the downloaded bundle. Returns false if there is none, or if it is invalid.
bool AssetBundleManager::ReadDownloaded(std::string_view name, void* settings, const ValueType& type, FindFault findFault) {
    auto bundle = LoadAssetBundle(LevelBundleName);
    auto text = bundle ? bundle->Read(name) : std::nullopt;
    if (!text)
        return false;

    return Guard(Compose("downloaded ", name), [&] {
        ReadText(*text, settings, type, {});
        auto fault = findFault ? findFault(settings) : std::string();
        if (!fault.empty())
            throw std::runtime_error(fault);
    });
}

void AssetBundleManager::ReadBuiltIn(std::string_view folder, std::string_view name, void* settings, const ValueType& type) {
    auto path = Compose(folder, name);
    if (!Resources::Exists(path))
        return;
    try {
        ReadText(Resources::Read(path), settings, type, {});
    } catch (const std::exception& error) {
        throw std::runtime_error(Compose(path, ".json: ", error.what()));
    }
}

bool AssetBundleManager::HasLevelData(std::string_view name, std::string_view builtIn) {
    auto bundle = LoadAssetBundle(LevelBundleName);
    return (bundle && bundle->Read(name)) || Resources::Exists(builtIn);
}
