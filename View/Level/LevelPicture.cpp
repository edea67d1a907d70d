#include "View/Level/LevelPicture.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/LevelConfig.h"

COMPONENT(LevelPicture, LevelViewController)

// Shows a level in the level editor as it looks after the deal.
Ref<LevelPicture> LevelPicture::Show(LevelSettingsInput level, Ref<SceneObject> parent, FunctionRef<void(::SolitaireEngine&)> prepare) {
    ::LevelConfig config;
    config.LevelSettings = std::move(level);
    config.Seed = 1;  // any fixed number, so that the picture always shows the same cards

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
