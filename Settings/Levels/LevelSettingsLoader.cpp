#include "Settings/Levels/LevelSettingsLoader.h"

#include "Services/Bundles/AssetBundleManager.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

std::string LevelSettingsLoader::GetResourcesPath(int level) { return Compose("Settings/Levels/Level", level); }

bool LevelSettingsLoader::Exists(int level) { return AssetBundleManager::HasLevelData(Compose("Level", level), GetResourcesPath(level)); }

// A downloaded level that can't be read gives way to the one that came with the game.
LevelSettings LevelSettingsLoader::Load(int level) {
    if (auto bundle = AssetBundleManager::LoadAssetBundle(AssetBundleManager::LevelBundleName))
        if (auto text = bundle->Read(Compose("Level", level))) {
            LevelSettings settings;
            if (Guard(Compose("downloaded level ", level), [&] { settings = LevelSettings::Read(*text); }))
                return settings;
        }
    return LevelSettings::Read(Resources::Read(GetResourcesPath(level)));
}
