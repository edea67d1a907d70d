#include "View/Level/Popup/LevelPopupSkinController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Model/Progression/ProgressionModel.h"
#include "View/Level/LevelRounds.h"
#include "View/Level/LevelSkin.h"

COMPONENT(LevelPopupSkinController, Component, backgroundSkin, titleBanner, btnCloseBg, imgLevelBanner, imgPopupContent, bgSquare,
          titleSquare, title)

void LevelPopupSkinController::UpdateForNextLevel() {
    UpdateAll(ProgressionModel::Instance().NexLevel().UserDifficulty, LevelRound::Next().has_value());
}

static void SetSprite(const Ref<AtlasImage>& image, std::string_view name, const LevelSkin& skin) {
    if (image)
        image->SetSprite(skin.Sprite(name));
}

// Gives a popup the colour that shows how difficult the level is. Each popup has only some of these images.
void LevelPopupSkinController::UpdateAll(LevelDifficulty levelDifficulty, bool isGardenLeague) {
    auto& skin = LevelSkin::Of(levelDifficulty, isGardenLeague);
    SetSprite(backgroundSkin, "popup_bg", skin);
    SetSprite(titleBanner, "popup_title", skin);
    SetSprite(btnCloseBg, "popup_close_bg", skin);
    SetSprite(imgLevelBanner, "popup_level_banner", skin);
    SetSprite(imgPopupContent, "popup_content", skin);

    // The small popup has no yellow sprites, so it is blue in bonus levels.
    bool isBonus = levelDifficulty == LevelDifficulty::Bonus;
    auto& smallPopupSkin = LevelSkin::Of(isBonus ? LevelDifficulty::Regular : levelDifficulty, isGardenLeague);
    SetSprite(bgSquare, "quit_level_bg", smallPopupSkin);
    SetSprite(titleSquare, "quit_level_title", smallPopupSkin);

    // Behind each letter of the title is a slightly larger copy (backing). Its colour suits the sprite below the title, which is a ribbon
    // in large popups.
    bool isSmallPopup = static_cast<bool>(titleSquare);
    if (title)
        title->backing = isSmallPopup ? smallPopupSkin.backing : skin.ribbonBacking;
}
