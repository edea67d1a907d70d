#include "View/Level/LevelDifficultySkinController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/LevelConfig.h"
#include "View/Level/LevelSkin.h"
#include "View/Level/LevelViewController.h"

COMPONENT(LevelDifficultySkinController, LevelPart, topBackground, bottomBackground, btnOptionsBg, bgGoals, bgTitleGoals, titleGoals,
          consumablesBgs)

// Gives the frame of the level screen the colours that show how difficult the level is.
void LevelDifficultySkinController::Initialize(LevelViewController& level) {
    auto& skin = LevelSkin::Of(level.LevelConfig());
    topBackground->SetSprite(skin.FrameSprite("top"));
    bottomBackground->SetSprite(skin.FrameSprite("top"));  // the same sprite; the scene turns it upside down
    if (!level.LevelConfig().LevelLiveEvents.IsSolitaireLeague)  // league levels have no sprite "boosters_holder"
        btnOptionsBg->SetSprite(skin.FrameSprite("boosters_holder"));

    bgGoals->SetSprite(skin.Sprite("goals_background"));
    bgTitleGoals->SetSprite(skin.Sprite("goals_title"));
    titleGoals->backing = skin.backing;
    for (auto& background : consumablesBgs)
        background->SetSprite(skin.Sprite("consumable_bg"));
}
