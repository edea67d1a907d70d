#include "View/Level/LevelPicture.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/LevelConfig.h"

COMPONENT(LevelPicture, LevelViewController)

Ref<LevelPicture> LevelPicture::Show(LevelSettingsInput level, Ref<SceneObject> parent, FunctionRef<void(::SolitaireEngine&)> prepare) {
    ::LevelConfig config;
    config.LevelSettings = std::move(level);
    config.Seed = 1;

    auto picture = SceneObject::FromTemplate("UI/Level/LevelPicture", parent)->Get<LevelPicture>();
    try {
        picture->CreateEngine(std::make_unique<LevelContext>(), std::move(config));
        prepare(picture->SolitaireEngine());
        picture->levelTableViewController->ShowWithoutAnimation();
    } catch (...) {
        picture->Object().Destroy();
        throw;
    }
    return picture;
}
