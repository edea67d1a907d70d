#include "Engine/Clips/Clip.h"

#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <map>

const Clip& Clip::Load(const std::string& path) {
    static std::map<std::string, Clip> clips;
    auto loadedClip = clips.find(path);
    if (loadedClip != clips.end())
        return loadedClip->second;

    try {
        auto clip = FromJson<Clip>(Resources::Read(path), {.refuseUnknown = true});
        return clips.emplace(path, std::move(clip)).first->second;
    } catch (const JsonError& error) {
        throw JsonError(Compose("clip ", path, ": ", error.what()));
    }
}
