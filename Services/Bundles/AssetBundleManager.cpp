#include "Services/Bundles/AssetBundleManager.h"

#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <zip.h>

#include <mutex>
#include <stdexcept>

namespace {
constexpr zip_int64_t MostFiles = 10'000;
constexpr uint64_t LargestFile = 4 << 20, LargestBundle = 200 << 20;

std::mutex mutex;
std::map<std::string, std::shared_ptr<const AssetBundle>, std::less<>> bundlesByName;

bool IsPlainName(std::string_view name) {
    return !name.empty() && name.size() < 100 && name.find_first_of("/\\:") == std::string_view::npos && name[0] != '.';
}
}  // namespace

std::shared_ptr<const AssetBundle> AssetBundle::Open(std::string_view archive) {
    zip_error_t error;
    zip_error_init(&error);
    auto* source = zip_source_buffer_create(archive.data(), archive.size(), 0, &error);
    std::unique_ptr<zip_t, void (*)(zip_t*)> zip(source ? zip_open_from_source(source, ZIP_RDONLY | ZIP_CHECKCONS, &error) : nullptr, zip_discard);
    if (!zip) {
        std::string reason = zip_error_strerror(&error);
        zip_error_fini(&error);
        throw std::runtime_error("a bundle can't be opened: " + reason);
    }
    auto count = zip_get_num_entries(zip.get(), 0);
    if (count > MostFiles)
        throw std::runtime_error("a bundle holds too many files");
    auto bundle = std::make_shared<AssetBundle>();
    uint64_t total = 0;
    for (zip_int64_t i = 0; i < count; ++i) {
        zip_stat_t entry;
        if (zip_stat_index(zip.get(), static_cast<zip_uint64_t>(i), 0, &entry) != 0 || !(entry.valid & ZIP_STAT_SIZE) || !IsPlainName(entry.name) ||
            entry.size > LargestFile || (total += entry.size) > LargestBundle)
            throw std::runtime_error("a bundle holds a file that doesn't belong there");
        std::string text(entry.size, '\0');
        std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(zip.get(), static_cast<zip_uint64_t>(i), 0), zip_fclose);
        if (!file || zip_fread(file.get(), text.data(), text.size()) != static_cast<zip_int64_t>(text.size()))
            throw std::runtime_error(Compose("a bundle's ", entry.name, " is damaged"));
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

std::shared_ptr<const AssetBundle> AssetBundleManager::LoadAssetBundle(std::string_view bundleName) {
    std::lock_guard lock(mutex);
    auto found = bundlesByName.find(bundleName);
    return found == bundlesByName.end() ? nullptr : found->second;
}

void AssetBundleManager::Register(std::string_view bundleName, std::shared_ptr<const AssetBundle> bundle) {
    std::lock_guard lock(mutex);
    bundlesByName[std::string(bundleName)] = std::move(bundle);
}

std::string AssetBundleManager::GetAssetBundleUrlSuffix(int version, std::string_view bundleName) {
#if defined(__ANDROID__)
    constexpr std::string_view Platform = "Android";
#elif defined(__APPLE__)
    constexpr std::string_view Platform = "IPhonePlayer";
#else
    constexpr std::string_view Platform = "Desktop";
#endif
    return Compose("quilted_lantern/bundles/v", version, "/", Platform, "/", bundleName);
}

std::string AssetBundleManager::ReadLevelData(std::string_view name, std::string_view builtIn) {
    if (auto bundle = LoadAssetBundle(LevelBundleName))
        if (auto text = bundle->Read(name))
            return *text;
    return Resources::Read(builtIn);
}

bool AssetBundleManager::HasLevelData(std::string_view name, std::string_view builtIn) {
    auto bundle = LoadAssetBundle(LevelBundleName);
    return (bundle && bundle->Read(name)) || Resources::Exists(builtIn);
}
