#include "App/WithServer.h"
#include "Engine/Graphics/Texture.h"
#include "Engine/Singletons/MainThreadUtil.h"
#include "Services/Bundles/AssetBundleManager.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Resources.h"

namespace {
// Uses an assets folder in which a designer has just saved a newer level.
class Downloads : public WithServer {
protected:
    Downloads() : _assets(Resources::Folder()), _data(FileUtils::DataFolder()) {
        FileUtils::WriteToFile(folder + "/assets/Server/levels", "Level1.json", R"({"newer": true})");
        Resources::SetFolder(folder + "/assets");
        FileUtils::SetDataFolder(folder + "/device");
        AssetBundleManager::ContentHost = server->Address() + "/";
    }
    ~Downloads() {
        AssetBundleManager::Register("levels", nullptr);
        Resources::SetFolder(_assets);
        FileUtils::SetDataFolder(_data);
    }
    std::string LoadLevel(int version) {
        AssetBundleManager::Register("levels", nullptr);
        auto routine = MainThreadUtil::Run(AssetBundleManager::InitializeAssetBundle("levels", version));
        EXPECT_TRUE(StepUntil([&] { return !routine.IsRunning(); }));
        auto bundle = AssetBundleManager::LoadAssetBundle("levels");
        return bundle ? bundle->Read("Level1").value_or("no such level") : "none";
    }

private:
    std::string _assets, _data;
};
}  // namespace

TEST_F(Downloads, LevelBundleIsCachedAndDamagedFileIsReplaced) {
    constexpr auto Newer = R"({"newer": true})";
    EXPECT_EQ(LoadLevel(0), "none");
    server->AddTrouble({.status = 503});
    EXPECT_EQ(LoadLevel(57), "none");  // the game doesn't repeat a failed download
    server->AddTrouble({.times = 2, .isCorrupt = true});
    EXPECT_EQ(LoadLevel(57), Newer);
    server->AddTrouble({.times = -1, .status = 503});
    EXPECT_EQ(LoadLevel(57), Newer);
    FileUtils::WriteToFile(FileUtils::GetFilePath("bundles"), "levels-v57.zip", "damaged");
    EXPECT_EQ(LoadLevel(57), "none");
    server->ClearTroubles();
    EXPECT_EQ(LoadLevel(57), Newer);
}

TEST_F(Downloads, LateLevelBundleIsUsedAtNextStart) {
    server->AddTrouble({.delay = 0.3});
    auto routine = MainThreadUtil::Run(AssetBundleManager::InitializeAssetBundle("levels", 57, 0.05));
    EXPECT_TRUE(StepUntil([&] { return !routine.IsRunning(); }));
    EXPECT_TRUE(StepUntil([&] { return FileUtils::ReadFromFile("bundles/levels-v57.zip").has_value(); }));
    EXPECT_FALSE(AssetBundleManager::LoadAssetBundle("levels"));  // levels don't change while the game runs
    server->AddTrouble({.times = -1, .status = 503});
    EXPECT_EQ(LoadLevel(57), R"({"newer": true})");
}

TEST_F(Downloads, InvalidImageGivesNoTexture) {
    struct Owner : Trackable {
        int calls = 0;
        TextureId texture{7};
    } owner;
    auto ask = [&] {
        MainThreadUtil::DownloadImage(server->Address() + "/quilted_lantern/bundles/v1/Desktop/levels", {owner, [&](TextureId texture) {
                                                                                                             ++owner.calls;
                                                                                                             owner.texture = texture;
                                                                                                         }});
    };
    ask();
    EXPECT_TRUE(StepUntil([&] { return owner.calls == 1; }));
    EXPECT_EQ(owner.texture, TextureId::None);
}
