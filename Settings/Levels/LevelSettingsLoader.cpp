#include "Settings/Levels/LevelSettingsLoader.h"

#include "Utility/Log.h"
#include "Utility/Resources.h"

std::string LevelSettingsLoader::GetResourcesPath(int level) { return Compose("Settings/Levels/Level", level); }

bool LevelSettingsLoader::Exists(int level) { return Resources::Exists(GetResourcesPath(level)); }

LevelSettings LevelSettingsLoader::Load(int level) { return LevelSettings::Read(Resources::Read(GetResourcesPath(level))); }
