#pragma once

#include "Server/Population.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <gtest/gtest.h>

#include <filesystem>

// As long as this object exists, game servers in this process use the events, logins and simulated players of tests/Server/Files instead of
// the files with the same names in assets/Server. So tests can rely on days, levels and numbers that the game's owner often changes. All
// other files are the real ones.
class OwnServerFiles {
public:
    OwnServerFiles() {
        static const std::string folder = MakeAssets();
        Use(folder);
    }
    ~OwnServerFiles() { Use(_realAssets); }
    OwnServerFiles(const OwnServerFiles&) = delete;

private:
    static void Use(const std::string& assets) {
        Resources::SetFolder(assets);
        Population::UpdateSettings();  // the simulated players still have the settings of the last sync, maybe of another test
    }

    // Makes a folder of links to the real assets, but with the files of the tests. It is removed when the test program ends.
    static std::string MakeAssets() {
        namespace fs = std::filesystem;
        auto root = fs::path(testing::TempDir()) / "own-server-files";
        auto assets = root / "assets", realAssets = fs::canonical(Resources::Folder());
        FileUtils::WriteToFile((assets / "Server").string(), "events.json", ReadEvents().ToText());
        LinkMissingFiles(fs::canonical("tests/Server/Files"), assets / "Server");
        LinkMissingFiles(realAssets / "Server", assets / "Server");
        LinkMissingFiles(realAssets, assets);
        fs::create_symlink(realAssets.parent_path() / "build", root / "build");  // has the drawn sprites
        return assets.string();
    }
    static void LinkMissingFiles(const std::filesystem::path& from, const std::filesystem::path& to) {
        for (auto& file : std::filesystem::directory_iterator(from)) {
            auto link = to / file.path().filename();
            if (!exists(link))
                create_symlink(file.path(), link);
        }
    }

    // Events without a record get the settings that tests without a server use, too.
    static Json ReadEvents() {
        auto events = Read("tests/Server/Files", "events");
        for (auto& event : events.Items())
            for (auto& entry : event.Items())
                if (!entry.Find("record"))
                    entry.Set("record", Read("tests/Events", event.Name()));
        return events;
    }
    static Json Read(std::string_view folder, std::string_view name) {
        return Json::Parse(FileUtils::ReadFromFile(folder, Compose(name, ".json")).value());
    }

    std::string _realAssets = Resources::Folder();
};
