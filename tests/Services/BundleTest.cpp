#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Log.h"

#include <gtest/gtest.h>
#include <zip.h>

namespace {
using Files = std::vector<std::pair<std::string, std::string>>;

std::string Zip(const Files& files) {
    auto* source = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(source);
    auto* zip = zip_open_from_source(source, ZIP_TRUNCATE, nullptr);
    for (auto& [name, text] : files)
        zip_file_add(zip, name.c_str(), zip_source_buffer(zip, text.data(), text.size(), 0), 0);
    zip_close(zip);
    zip_source_open(source);
    zip_source_seek(source, 0, SEEK_END);
    std::string archive(static_cast<size_t>(zip_source_tell(source)), '\0');
    zip_source_seek(source, 0, SEEK_SET);
    zip_source_read(source, archive.data(), archive.size());
    zip_source_close(source);
    zip_source_free(source);
    return archive;
}

struct Bundled : DataAssetSettings<Bundled> {
    int coins = 1, stars = 2;
    RECORD(Bundled, coins, stars)
};
struct Broken : DataAssetSettings<Broken> {
    int coins = 1, stars = 2;
    RECORD(Broken, coins, stars)
};
struct ReadEarly : DataAssetSettings<ReadEarly> {
    int coins = 1;
    RECORD(ReadEarly, coins)
};
}  // namespace

TEST(Settings, ADownloadedBundleGoesFirstUnlessItCanNotBeRead) {
    EXPECT_EQ(ReadEarly::Instance().coins, 1);
    AssetBundleManager::Register("levels", AssetBundle::Open(Zip({{"Bundled.json", R"({"coins": 50})"},
                                                                   {"Broken.json", R"({"coins": 50, "stars": "many"})"},
                                                                   {"ReadEarly.json", R"({"coins": 50})"}})));
    EXPECT_EQ(Bundled::Instance().coins, 50);
    EXPECT_EQ(Bundled::Instance().stars, 2);
    EXPECT_EQ(Broken::Instance().coins, 1);
    EXPECT_EQ(ReadEarly::Instance().coins, 1);  // the same for the whole run
    AssetBundleManager::Register("levels", nullptr);
}

TEST(AssetBundle, RefusesWhatMayComeFromStrangers) {
    Files many;
    for (int i = 0; i <= 10'000; ++i)
        many.push_back({std::to_string(i), ""});
    std::string good = Zip({{"Level1.json", "{}"}});
    EXPECT_EQ(AssetBundle::Open(good)->Read("Level1"), "{}");
    for (auto& bad : {std::string(), std::string("no archive"), good.substr(0, good.size() / 2), Zip({{"../Level1.json", "{}"}}), Zip({{"a/b", "{}"}}),
                      Zip({{"/etc/passwd", "{}"}}), Zip({{"Huge.json", std::string(5 << 20, ' ')}}), Zip(many)})
        EXPECT_THROW(AssetBundle::Open(bad), std::runtime_error) << bad.size();
    for (size_t i = 0; i < good.size(); ++i) {
        auto damaged = good;
        damaged[i] ^= 0x55;
        try {
            AssetBundle::Open(damaged);  // refused or not, but never more than that
        } catch (const std::runtime_error&) {
        }
    }
}
