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
    auto& skin = LevelSkin::Of(levelDifficulty, isGardenLeague);
    // The small popup has no yellow sprites, so it is blue in bonus levels.
    bool isBonus = levelDifficulty == LevelDifficulty::Bonus;
    auto& squareSkin = LevelSkin::Of(isBonus ? LevelDifficulty::Regular : levelDifficulty, isGardenLeague);

    auto setSprite = [](const Ref<AtlasImage>& image, std::string_view subject, const LevelSkin& imageSkin) {
        if (image)
            image->SetSprite(imageSkin.Sprite(subject));
    };
    setSprite(backgroundSkin, "popup_bg", skin);
    setSprite(titleBanner, "popup_title", skin);
    setSprite(btnCloseBg, "popup_close_bg", skin);
    setSprite(imgLevelBanner, "popup_level_banner", skin);
    setSprite(imgPopupContent, "popup_content", skin);
    setSprite(bgSquare, "quit_level_bg", squareSkin);
    setSprite(titleSquare, "quit_level_title", squareSkin);

    if (!title)
        return;
    // In regular levels, popups are blue with a red ribbon.
    bool hasRedRibbon = &skin == &LevelSkin::Of(LevelDifficulty::Regular, /*isLeague=*/false);
    auto& ribbon = hasRedRibbon ? LevelSkin::Of(LevelDifficulty::ExtraHard, /*isLeague=*/false) : skin;
    title->backing = titleSquare ? squareSkin.backing : ribbon.backing;
}
