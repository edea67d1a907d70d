#include "Services/Bundles/DataAssetSettings.h"
#include "Utility/Log.h"

#include "../Archive.h"

#include <gtest/gtest.h>

namespace {
struct Bundled : DataAssetSettings<Bundled> {
    int coins = 1, stars = 2;
    RECORD(Bundled, coins, stars)
};
struct Broken : DataAssetSettings<Broken> {
    int coins = 1, stars = 2;
    RECORD(Broken, coins, stars)
};
struct Faulty : DataAssetSettings<Faulty> {
    int coins = 1, speed = 2;
    RECORD(Faulty, coins, speed)
    std::string ValidateSettings() const { return speed > 0 ? "" : "too slow"; }
};
struct ReadEarly : DataAssetSettings<ReadEarly> {
    int coins = 1;
    std::vector<int> prices = {1, 2, 3};
    RECORD(ReadEarly, coins, prices)
};
}  // namespace

TEST(Settings, DownloadedBundleOverridesValuesUnlessInvalid) {
    // These settings are read before the download is over. The same record must take the new values, and references into it must stay
    // valid.
    auto& early = ReadEarly::Instance();
    auto& price = early.prices.at(1);
    EXPECT_EQ(early.coins, 1);
    AssetBundleManager::Register("levels", AssetBundle::Open(Zip({{"Bundled.json", R"({"coins": 50})"},
                                                                  {"Broken.json", R"({"coins": 50, "stars": "many"})"},
                                                                  {"Faulty.json", R"({"coins": 50, "speed": 0})"},
                                                                  {"ReadEarly.json", R"({"coins": 50, "prices": [7]})"}})));
    EXPECT_EQ(Bundled::Instance().coins, 50);
    EXPECT_EQ(Bundled::Instance().stars, 2);
    EXPECT_EQ(Broken::Instance().coins, 1);
    EXPECT_EQ(Faulty::Instance().coins, 1);
    EXPECT_EQ(&ReadEarly::Instance(), &early);
    EXPECT_EQ(early.coins, 50);
    EXPECT_EQ(price, 2);
    AssetBundleManager::Register("levels", nullptr);
}

TEST(AssetBundle, RefusesDamagedAndUnsafeArchives) {
    std::vector<std::pair<std::string, std::string>> many;
    for (int i = 0; i <= 10'000; ++i)
        many.push_back({std::to_string(i), ""});
    std::string good = Zip({{"Level1.json", "{}"}});
    EXPECT_EQ(AssetBundle::Open(good)->Read("Level1"), "{}");
    for (auto& bad : {std::string(), std::string("no archive"), good.substr(0, good.size() / 2), Zip({{"../Level1.json", "{}"}}),
                      Zip({{"a/b", "{}"}}), Zip({{"/etc/passwd", "{}"}}), Zip({{"Huge.json", std::string(5 << 20, ' ')}}), Zip(many)})
        EXPECT_THROW(AssetBundle::Open(bad), std::runtime_error) << bad.size();
    for (size_t i = 0; i < good.size(); ++i) {
        auto damaged = good;
        damaged[i] ^= 0x55;
        try {
            AssetBundle::Open(damaged);  // it may be refused with an exception, but nothing worse may happen
        } catch (const std::runtime_error&) {
        }
    }
}
