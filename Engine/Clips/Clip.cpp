#include "Engine/Clips/Clip.h"

#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <map>

const Clip& Clip::Load(const std::string& path) {
    static std::map<std::string, Clip> clips;
    auto known = clips.find(path);
    if (known != clips.end())
        return known->second;
    try {
        return clips.emplace(path, FromJson<Clip>(Resources::Read(path), {.refuseUnknown = true})).first->second;
    } catch (const JsonError& error) {
        throw JsonError(Compose("clip ", path, ": ", error.what()));
    }
}
