#include "Settings/Levels/LevelSettingsLoader.h"

#include "GameMechanics/Bots/WinnableCheck.h"
#include "GameMechanics/TableElements/TableReview.h"
#include "Services/Bundles/AssetBundleManager.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Guard.h"
#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <filesystem>
#include <stdexcept>
#include <utility>

std::string LevelSettingsLoader::GetResourcesPath(int level) { return Compose("Settings/Levels/Level", level); }

bool LevelSettingsLoader::Exists(int level) { return AssetBundleManager::HasLevelData(Compose("Level", level), GetResourcesPath(level)); }

// A file that is played instead of the level with this number.
struct TrialLevel {
    int number = 0;
    std::string text;  // empty if there is no such file
};
static TrialLevel trial;

// For designers who try out a level: the game plays this file instead of the level with this number. Refuses a file that the game can't
// read. Only warns if it can be read, but isn't good enough for players.
void LevelSettingsLoader::OverrideLevel(int level, const std::string& path) {
    auto file = std::filesystem::absolute(path);
    auto text = FileUtils::ReadFromFile(file.parent_path().string(), file.filename().string());
    if (!text)
        throw std::runtime_error(Compose("there is no ", path));

    LevelSettings settings;
    try {
        // Refuse unknown names: the file is written by hand and may contain typos.
        FromJson<LevelSettings>(*text, {.refuseUnknown = true});
        settings = LevelSettings::Read(*text);
    } catch (const JsonError& error) {
        throw std::runtime_error(Compose(path, ": ", error.what()));
    }

    auto fault = TableReview::FindFault(settings);
    if (fault.empty())
        fault = WinnableCheck::FindFault(settings.Input);
    if (!fault.empty())
        LogWarning(Compose(path, " isn't good enough for players yet: ", fault));
    trial = {level, std::move(*text)};
}

// The text of a downloaded level that couldn't be started. Set by Refuse(). If the level is downloaded again with another text, it is tried
// again.
static std::string textThatFailedToStart;

static std::optional<std::string> ReadDownloaded(int level) {
    auto bundle = AssetBundleManager::LoadAssetBundle(AssetBundleManager::LevelBundleName);
    return bundle ? bundle->Read(Compose("Level", level)) : std::nullopt;
}

// Loads the downloaded version of a level. If there is none, or if it can't be read or started, loads the version that came with the game.
// For a level that a designer is trying out, loads the designer's file.
LevelSettings LevelSettingsLoader::Load(int level) {
    bool isTriedOut = level == trial.number && !trial.text.empty();
    if (isTriedOut)
        return LevelSettings::Read(trial.text);

    auto downloaded = ReadDownloaded(level);
    if (downloaded && *downloaded != textThatFailedToStart) {
        LevelSettings settings;
        bool isValid = Guard(Compose("downloaded level ", level), [&] { settings = LevelSettings::Read(*downloaded); });
        if (isValid)
            return settings;
    }
    return LevelSettings::Read(Resources::Read(GetResourcesPath(level)));
}

void LevelSettingsLoader::Refuse(int level) { textThatFailedToStart = ReadDownloaded(level).value_or(""); }
