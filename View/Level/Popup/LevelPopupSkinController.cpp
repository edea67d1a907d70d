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

void LevelPopupSkinController::UpdateAll(LevelDifficulty levelDifficulty, bool isGardenLeague) {
    bool isBonus = levelDifficulty == LevelDifficulty::Bonus;
    auto& skin = LevelSkin::Of(levelDifficulty, isGardenLeague);
    // The small popup has no yellow sprites, so it is blue in bonus levels.
    auto& squareSkin = LevelSkin::Of(isBonus ? LevelDifficulty::Regular : levelDifficulty, isGardenLeague);
    auto dress = [](const Ref<AtlasImage>& image, std::string_view subject, const LevelSkin& skin) {
        if (image)
            image->SetSprite(skin.Sprite(subject));
    };
    dress(backgroundSkin, "popup_bg", skin);
    dress(titleBanner, "popup_title", skin);
    dress(btnCloseBg, "popup_close_bg", skin);
    dress(imgLevelBanner, "popup_level_banner", skin);
    dress(imgPopupContent, "popup_content", skin);
    dress(bgSquare, "quit_level_bg", squareSkin);
    dress(titleSquare, "quit_level_title", squareSkin);
    if (!title)
        return;
    bool hasRedRibbon = &skin == &LevelSkin::Of(LevelDifficulty::Regular, false);  // in regular levels, popups are blue with a red ribbon
    auto& ribbon = hasRedRibbon ? LevelSkin::Of(LevelDifficulty::ExtraHard, false) : skin;
    title->backing = (titleSquare ? squareSkin : ribbon).backing;
}
